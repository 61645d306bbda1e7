// The popup in which the user decides whom he plays as: a new guest, an account that has played on this
// device, or another one. It closes when the account service has let him in.
#pragma once

#include <memory>
#include <string>

#include "engine/widgets/button.h"
#include "foundation/screens/basic_layer.h"
#include "startup/account/login_manager.h"

class LoginModeLayer : public cUIBaseLayer {
public:
    LoginModeLayer();

    void showActions(); // anew, when another account is the current one

private:
    using SavedAccount = LoginManager::SavedAccount;

    Button& addButton(std::string_view name, double height, std::string_view colour);
    Button& addSelector();
    void showSelected(const std::string& caption); // "": nobody, so a new guest can play at once

    bool showsGuest() const;

    void playAsGuest();
    void logInOrRegister();
    void openForm();
    void logInToOther();

    void switchList();
    void closeList();
    std::shared_ptr<Widget> createRow(const SavedAccount& account);
    void select(const SavedAccount& account);
    void askToForget(const SavedAccount& account);
    void forget(const SavedAccount& account);

    Widget& panel;
    Button &quick, &selector, &upper, &lower;
    TextLabel& selected;
    std::weak_ptr<Widget> list;
};
