// What the server has told of the user is in doubt, as after a lost answer. Apart from the other helpers,
// since a session's header has another meaning for "frames" than tests have.
#pragma once

void raiseDoubt();
bool isInDoubt(); // until the server has told it anew
bool endDoubt();  // lets frames pass until then; answers whether that has come
