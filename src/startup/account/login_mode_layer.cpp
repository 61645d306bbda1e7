/*
 * Lets the user enter with the current account, pick or forget a saved one, play as a new guest,
 * or open the forms to register, bind or log in. Two things steer it: LoginManager's current user
 * name and the caption in the selector. showSelected() writes the caption and brings the buttons
 * into line, and the taps read both again to decide what to do. So LoginManager has to be changed
 * before showSelected() is called. The forms get a weak pointer to this layer as their opener, and
 * a successful login from here removes it.
 */
#include "startup/account/login_mode_layer.h"

#include <algorithm>

#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/device/game_config.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "startup/account/login_layer.h"
#include "startup/account/register_layer.h"

using register_layer::Mode;

namespace {

constexpr Colour night{5, 8, 26};
constexpr int darkness = 178;
constexpr Size container{1136, 640}, panelSize{472, 336}, buttonSize{400, 60};
constexpr Insets wideBorders{27, 27, 27, 27}, narrowBorders{12, 12, 12, 12};
constexpr double firstRow = 270, secondRow = 170, thirdRow = 70; // from the panel's lower edge
// A caption runs from 60 to 342. The cross, 50 wide and centred at 400 - 32 = 368, begins at 343,
// so more room for text would put it under the cross.
constexpr double iconPlace = 32, textPlace = 60, textRoom = 282; // from a row's left end
constexpr double iconSize = 36, arrowSize = 30, crossSize = 50;
constexpr std::size_t rowsInView = 5;
constexpr Size rowGround{388, 56};
constexpr Colour linkColour{143, 208, 255}, captionEdge{28, 26, 58}; // the edge as on all buttons
constexpr std::string_view login = "登　　录", registration = "注　　册", binding = "绑定（注册为正式用户）";

TextStyle captionStyle(double size, Colour colour = {})
{
    return {.font = std::string(game_config::GAME_FONT), .size = size, .colour = colour};
}

void addPicture(Widget& row, std::string_view name, double x, double size)
{
    // The row needs its size before this is called, as the picture is centred on half its height.
    // The same holds for addCaption().
    auto& picture = row.make<Image>(name);
    picture.setSize({size, size});
    picture.setPosition(x, row.size().height / 2);
}

TextLabel& addCaption(Widget& row)
{
    auto& label = row.make<TextLabel>("", captionStyle(22));
    label.setAnchor({0, 0.5});
    label.setPosition(textPlace, row.size().height / 2);
    return label;
}

Widget& addPanel(Node& layer)
{
    // The panel sits in the middle of a container of 1136 by 640, and only the container is handed
    // over for scaling. Everything in the panel can so keep its fixed coordinates.
    auto& whole = layer.make<Widget>();
    whole.setSize(container);
    mylib::autoScaleWidget4DifferentResolution(whole);
    auto& panel = whole.make<Image>("Outline-Tips-ip.png");
    panel.setInsets(wideBorders);
    panel.setSize(panelSize);
    panel.setPosition(container.width / 2, container.height / 2);
    return panel;
}

}

// The panel has to exist before the buttons, and the selector before the caption that lies in it.
// C++ follows the order in which the class declares these members, not the order of this list.
LoginModeLayer::LoginModeLayer()
    : cUIBaseLayer(night, darkness)
    , panel(addPanel(*this))
    , quick(addButton("Button_Quick", firstRow, "Yellow"))
    , selector(addSelector())
    , upper(addButton("Button_Upper", secondRow, "Blue"))
    , lower(addButton("Button_Lower", thirdRow, "Green"))
    , selected(addCaption(selector))
{
    quick.setText("快速登录");
    quick.onTap([this] { playAsGuest(); });
    upper.onTap([this] { logInOrRegister(); });
    lower.onTap([this] { openForm(); });
    // Comes last, as it shows, hides and labels the widgets made above. The caption is "" for a
    // first start, and then the quick button is seen instead of the selector.
    showSelected(LoginManager::currentCaption());
}

Button& LoginModeLayer::addButton(std::string_view name, double height, std::string_view colour)
{
    // "Yellow", for example, leads to Button-Account-Yellow-Normal-ip.png and its -Press- twin;
    // the disabled picture is the same for all colours.
    const std::string pictures = "Button-Account-" + std::string(colour);
    auto& button = panel.make<Button>(pictures + "-Normal-ip.png");
    button.setName(name);
    button.setPicture(Button::State::pressed, pictures + "-Press-ip.png");
    button.setPicture(Button::State::disabled, "Button-Account-Nullity-ip.png");
    button.setInsets(wideBorders);
    button.setSize(buttonSize);
    button.setPosition(panelSize.width / 2, height);
    TextStyle caption = captionStyle(26);
    caption.outline = 2;
    caption.outlineColour = captionEdge;
    button.caption().setStyle(caption);
    return button;
}

Button& LoginModeLayer::addSelector()
{
    auto& button = panel.make<Button>("Account-Import-Gray-Background-ip.png");
    button.setName("Button_Selector");
    button.setInsets(narrowBorders);
    button.setSize(buttonSize);
    button.setPosition(panelSize.width / 2, firstRow);
    addPicture(button, "Icon-Account-Manage-User-ip.png", iconPlace, iconSize);
    addPicture(button, "Icon-Account-Manage-Drop-Down-ip.png", buttonSize.width - iconPlace, arrowSize);
    button.onTap([this] { switchList(); });
    return button;
}

void LoginModeLayer::showSelected(const std::string& caption)
{
    closeList();
    // Must precede showActions(), which reads this label to learn whether a guest is selected.
    writeInto(selected, caption, textRoom);
    // Selector and quick button share the first row, so exactly one of them is visible.
    selector.setVisible(!caption.empty());
    quick.setVisible(caption.empty());
    showActions();
}

void LoginModeLayer::showActions()
{
    const bool hasAccount = !LoginManager::getUserName().empty();
    upper.setText(hasAccount ? login : registration);
    // Without an account the upper button registers and the lower one logs in. With one, the upper
    // logs in and the lower binds a guest or registers somebody new. logInOrRegister() and
    // openForm() make the same choices and must change along with these captions.
    lower.setText(!hasAccount ? login : showsGuest() ? binding : registration);

    constexpr bool mayMakeAccounts = !game_config::IS_TEST_SERVER_CONFIG;
    quick.setEnabled(mayMakeAccounts);
    // Where no accounts may be made, only logging in stays possible: by the upper button if there
    // is an account, by the lower one if there is none.
    upper.setEnabled(mayMakeAccounts || hasAccount);
    lower.setEnabled(mayMakeAccounts || !hasAccount);
}

bool LoginModeLayer::showsGuest() const
{
    // captionOf() puts this mark before a guest's time, so "游客@1700000000" is a guest.
    return selected.text().starts_with(LoginManager::guestCaption);
}

void LoginModeLayer::playAsGuest()
{
    const std::string outcome = LoginManager::loginQuick();
    if (outcome != LoginManager::success)
        return mylib::showAlert(outcome);
    removeSelf();
    // Captures nothing, because this layer has been removed by the time the user answers; the form
    // is put on whatever scene runs then.
    const auto bind = [] { stage::runningScene()->add(register_layer::create(Mode::binds)); };
    mylib::showAlert("系统已为您创建了访客账号，绑定此账号并注册成为正式用户可以登录其他设备进行游戏，"
                     "现在是否绑定账号？",
        {}, bind);
}

void LoginModeLayer::logInOrRegister()
{
    const std::string userName = LoginManager::getUserName();
    if (userName.empty())
        return stage::runningScene()->add(register_layer::create(Mode::registers, weak_from_this()));
    // The saved password is used without asking. If the service refuses, the layer stays, and
    // another account can be picked.
    const std::string outcome = LoginManager::login(userName, LoginManager::getPassword());
    if (outcome == LoginManager::success)
        removeSelf();
    else
        mylib::showAlert(outcome);
}

void LoginModeLayer::openForm()
{
    if (LoginManager::getUserName().empty())
        return logInToOther();
    const Mode mode = showsGuest() ? Mode::binds : Mode::registers;
    stage::runningScene()->add(register_layer::create(mode, weak_from_this()));
}

void LoginModeLayer::logInToOther()
{
    stage::runningScene()->make<LoginLayer>(weak_from_this());
}

void LoginModeLayer::closeList()
{
    if (const auto open = list.lock())
        open->removeSelf();
    // switchList() takes an expired pointer for a closed list. Resetting it here makes that true
    // at once, even if something still holds the removed node.
    list.reset();
}

// It hangs below the selector: some rows, the others by scrolling, and one more that always stays in view.
void LoginModeLayer::switchList()
{
    stage::ignoreDoubleClick();
    if (!list.expired())
        return closeList();
    std::vector<SavedAccount> accounts = LoginManager::getAllUser();
    // They come newest first; turned round, the oldest is added first.
    std::ranges::reverse(accounts);
    // Three accounts give 180 for the rows and 240 in all with the extra row; eight give 300 and
    // 360, and the rest is scrolled to.
    const double rowsHeight = buttonSize.height * double(std::min(accounts.size(), rowsInView));
    const Size size{buttonSize.width, rowsHeight + buttonSize.height};

    auto& ground = panel.make<Image>("Account-Import-White-Background-ip.png");
    // The panel owns the list; the layer only watches it.
    list = std::static_pointer_cast<Widget>(ground.shared_from_this());
    ground.setInsets(narrowBorders);
    ground.setSize(size);
    ground.setAnchor({0.5, 1});
    // The upper edge lies at 270 - 30 = 240, the lower edge of the selector. A full list of 360
    // reaches 120 below the panel.
    ground.setPosition(panelSize.width / 2, firstRow - buttonSize.height / 2);
    auto& view = ground.make<ScrollView>(Size{size.width, rowsHeight});
    // Leaves the lowest 60 free for the row that doesn't scroll.
    view.setPosition(0, buttonSize.height);
    for (const SavedAccount& account : accounts)
        view.add(createRow(account));
    view.lineUp();

    TextStyle caption = captionStyle(22, linkColour);
    caption.alignX = AlignX::centre;
    caption.alignY = AlignY::centre;
    auto& other = ground.make<TextLabel>("登录其他账号", caption, buttonSize); // a whole row, as the others
    other.setName("Button_Other");
    other.setPosition(size.width / 2, buttonSize.height / 2);
    other.onTap([this] { logInToOther(); });
}

std::shared_ptr<Widget> LoginModeLayer::createRow(const SavedAccount& account)
{
    // Built outside the stage; it lives on only because the caller adds it to the view.
    auto row = std::make_shared<Widget>();
    row->setName(LoginManager::captionOf(account));
    row->setSize(buttonSize);
    auto& ground = row->make<Image>("List-Row.png");
    ground.setInsets(wideBorders);
    ground.setSize(rowGround);
    ground.setPosition(buttonSize.width / 2, buttonSize.height / 2);
    addPicture(*row, "Icon-Account-Manage-User-Black-ip.png", iconPlace, iconSize);
    writeInto(addCaption(*row), row->name(), textRoom);
    // The handlers keep copies of the account, as the vector it comes from is gone when
    // switchList() returns.
    row->onTap([this, account] { select(account); });
    auto& cross = row->make<Button>("Icon-Account-Manage-Close-ip.png");
    cross.setName("Button_Delete");
    cross.setSize({crossSize, crossSize});
    cross.setPosition(buttonSize.width - iconPlace, buttonSize.height / 2);
    cross.onTap([this, account] { askToForget(account); });
    return row;
}

void LoginModeLayer::select(const SavedAccount& account)
{
    // The choice comes first, because showSelected() looks up the current user name for the
    // buttons. It also closes the list, and with it perhaps the row whose handler holds this
    // account, so don't use the account after that.
    LoginManager::choose(account);
    showSelected(LoginManager::captionOf(account));
}

// A guest can't come back.
void LoginModeLayer::askToForget(const SavedAccount& account)
{
    // An account of the user's own goes without a question, since he can log in to it again.
    if (LoginManager::isGuestName(account.userName))
        mylib::showAlert(
            "注销将导致临时账号的数据永远丢失，是否确定？", {}, [this, account] { forget(account); });
    else
        forget(account);
}

// When the selected one goes, the oldest takes its place.
void LoginModeLayer::forget(const SavedAccount& account)
{
    LoginManager::removeUserBasicInfoByTag(account.tag);
    // Read after the removal, so the forgotten account isn't among them.
    const std::vector<SavedAccount> left = LoginManager::getAllUser();
    if (left.empty()) {
        // Clears the current login too; otherwise showSelected() would still find a user name and
        // offer to log him in.
        LoginManager::reset();
        showSelected("");
    } else if (selected.text() == LoginManager::captionOf(account))
        select(left.back());
    else
        closeList();
}
