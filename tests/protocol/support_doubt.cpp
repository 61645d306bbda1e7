/*
 * Raises and reads the doubt of the client's session, and runs up to 3000 frames with short real
 * pauses until it is settled.
 */
#include "protocol/support_doubt.h"

#include <chrono>
#include <thread>

#include "engine/stage/stage.h"
#include "protocol/session.h"

void raiseDoubt()
{
    cNetwork::session().doubt.raise();
}

bool isInDoubt()
{
    return cNetwork::session().doubt.isOpen();
}

bool endDoubt()
{
    for (int n = 0; n < 3000 && isInDoubt(); ++n) {
        stage::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the server may be slower than the frames
    }
    return !isInDoubt();
}
