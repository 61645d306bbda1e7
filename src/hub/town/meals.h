// At noon and in the evening the user is given action points.
#pragma once

bool isMealTime(double serverTime); // and he hasn't had them yet
