// Typing without an input method, which would show a password in clear and make words of it.
//
// SDL has no switch for that. It offers a key to the input method only while it reports texts, then tells of
// the key, and then reports the text that the key writes. So here texts are reported from the key to its
// text.
#include <SDL.h>

#include "engine/stage/stage_parts.h"

namespace {

bool writes(const SDL_Keysym& key)
{
    if ((key.mod & KMOD_CTRL) != 0)
        return false;
    if ((key.sym & SDLK_SCANCODE_MASK) != 0)
        return key.sym >= SDLK_KP_DIVIDE && key.sym <= SDLK_KP_PERIOD;
    return key.sym >= SDLK_SPACE && key.sym != SDLK_DELETE;
}

int SDLCALL reportOnlyPlainText(void* /*unused*/, SDL_Event* event)
{
    if (event->type == SDL_KEYDOWN && writes(event->key.keysym))
        SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
    if (event->type != SDL_TEXTINPUT && event->type != SDL_KEYUP)
        return 0;
    if (event->type == SDL_TEXTINPUT)
        event->type = SDL_USEREVENT; // SDL forgets the texts that wait when it ceases to report them
    SDL_EventState(SDL_TEXTINPUT, SDL_DISABLE);
    return 0;
}

}

void input::startTyping(bool plainly)
{
    SDL_DelEventWatch(reportOnlyPlainText, nullptr); // a box may lose the focus to one that loses it at once
    if (!plainly)
        return SDL_StartTextInput();
    SDL_StopTextInput();
    SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
    if (!SDL_IsTextInputActive()) // a later SDL, which doesn't go by that alone
        return SDL_StartTextInput();
    SDL_EventState(SDL_TEXTINPUT, SDL_DISABLE);
    SDL_AddEventWatch(reportOnlyPlainText, nullptr);
}

void input::stopTyping()
{
    SDL_DelEventWatch(reportOnlyPlainText, nullptr);
    SDL_StopTextInput();
}
