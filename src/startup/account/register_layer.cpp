/*
 * Chooses the form: by phone number where `lock` is set, otherwise by e-mail; mode and opener are
 * passed on.
 */
#include "startup/account/register_layer.h"

#include <utility>

#include "startup/account/email_form.h"
#include "startup/account/phone_form.h"

std::shared_ptr<Node> register_layer::create(Mode mode, std::weak_ptr<Node> opener)
{
    if (lock)
        return std::make_shared<PhoneForm>(mode, std::move(opener));
    return std::make_shared<EmailForm>(mode, std::move(opener));
}
