// What brings the user rewards beside the matches: missions, achievements and mail. Called once, when the
// game starts.
#pragma once

namespace events {
void install();
}
