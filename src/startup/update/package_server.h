// Where the update server has its manifest and the packages, and whose manifest counts.
#pragma once

#include <string>
#include <string_view>

namespace packageServer {

std::string manifest(); // its address, to which ".md5", ".bin" or ".sig" is added
std::string package(std::string_view file, bool backup = false);

// Where the settings name the publisher's key, only what he has signed counts, whoever hands it out.
bool wantsSignature();
bool isSigned(std::string_view manifest, std::string_view signature);

}
