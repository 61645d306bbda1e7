#include "protocol/support_doubt.h"

#include "protocol/session.h"

void raiseDoubt()
{
    cNetwork::session().doubt.raise();
}

bool isInDoubt()
{
    return cNetwork::session().doubt.isOpen();
}
