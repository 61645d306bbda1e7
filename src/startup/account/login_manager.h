// Whose login counts on this device, who else has played here, and what the account service does for them.
// Passwords and tokens lie in core/credentials.h, the rest in core/store.h.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace LoginManager {

// The login channel of the maker's own accounts. Others are distributors'.
inline constexpr std::string_view ownChannel = "plon";

// --- the account service. Each call waits for its answer, and answers `success` or a sentence for the user.
// Whoever succeeds is the current login from then on. A new account counts only when it is saved on this
// device: if the disk refuses it, the same call goes on with it later.
inline constexpr std::string_view success = "success";
std::string loginQuick(); // as a new guest
std::string login(const std::string& userName, const std::string& password);
std::string register_(const std::string& userName, const std::string& password); // "register" is taken in C++
// The current guest keeps all he has, under a name of his own: an e-mail address or a phone number.
std::string bind(const std::string& userName, const std::string& password);
std::string bindPhone(const std::string& userName, const std::string& password);
// Logs the current account in anew, whoever vouches for it, and goes on into the game.
void relogin();
void enterGame(); // with the current login

// --- the current login
std::string getUserName(); // "" when there is none, as for all of these
std::string getPassword();
std::string getChannel();
std::string getToken();
std::string getUid();
bool isTemp();  // a guest's
bool isLogin(); // it has succeeded since the login scene was last opened
void setLogin(bool on);
bool isTimeout(); // that was half an hour ago
void saveChannelLogin(const std::string& uid, const std::string& token, const std::string& channel);
void reset(); // nobody plays; those who have played here stay known

// --- the accounts that have played here. Each has a number, its tag, that no other one ever gets.
struct SavedAccount {
    std::string userName;
    std::int64_t createTime = 0; // when it first played here
    int tag = 0;
};
std::vector<SavedAccount> getAllUser();   // the newest first
void choose(const SavedAccount& account); // to be logged in next
void removeUserBasicInfoByTag(int tag);   // forgets it on this device only

// As users see accounts: guests, whose names the service has made up, go by the time of their first game.
inline constexpr std::string_view guestCaption = "游客@";
bool isGuestName(std::string_view userName);
std::string captionOf(const SavedAccount& account);
std::string currentCaption(); // "" when there is none, or the guest isn't known here

}
