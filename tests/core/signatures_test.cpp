/*
 * Signs a text with the secret half of a fresh key pair and checks it with the open half.
 */
#include "core/signatures.h"

#include <gtest/gtest.h>

TEST(Signatures, HoldForOneTextAndOneKey)
{
    const signatures::KeyPair keys = signatures::newKeys();
    const std::string signature = signatures::sign("manifest", keys.secret);
    EXPECT_TRUE(signatures::matches("manifest", signature, keys.open));
    EXPECT_FALSE(signatures::matches("Manifest", signature, keys.open));
    EXPECT_FALSE(signatures::matches("manifest", signature, signatures::newKeys().open));
    // A missing key or signature is a plain mismatch, not an error.
    EXPECT_FALSE(signatures::matches("manifest", signature, ""));
    EXPECT_FALSE(signatures::matches("manifest", "", keys.open));
}
