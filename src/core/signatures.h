// Says who a file comes from: Ed25519 signatures, as other tools make and check them too. Keys and signatures
// are bytes.
#pragma once

#include <string>
#include <string_view>

namespace signatures {

bool matches(std::string_view bytes, std::string_view signature, std::string_view publicKey);

struct KeyPair {
    std::string secret, open;
};
KeyPair newKeys();
std::string sign(std::string_view bytes, std::string_view secretKey);

}
