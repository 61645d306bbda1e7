/*
 * Compares the user's level with what the unlock table asks for a mode and, on request, tells him
 * in passing what is lacking.
 */
#include "foundation/unlocking.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/kept.h"
#include "foundation/tips_layer.h"

namespace Global_Config {

bool isModeUnLock(int id, bool showToast, bool generalText)
{
    const Value gate = global_data::unlock[id];
    const int level = kept::userLevel();
    const double needed = gate["level"].number();
    // At level 10 a gate of 10 is open.
    if (needed <= level)
        return true;
    if (showToast)
        tips_layer::createFadeTips(
            text::format(generalText ? "该功能模块需要%d级开启" : gate["dec"].text(), {needed}));
    return false;
}

}
