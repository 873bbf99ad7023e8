/*
 * Checks that a sealed secret opens again unchanged, and that no altered or shortened seal opens
 * at all.
 */
#include "platform/machine/SealedSecret.h"

#include "platform/basics/Codec.h"

#include <algorithm>
#include <gtest/gtest.h>

TEST(Secrets, ComeBackOnlyFromAnUntouchedSeal) {
    const std::string secret = "open sesame", sealed = sealSecret(secret).value();
    EXPECT_EQ(unsealSecret(sealed), secret);
    EXPECT_NE(sealSecret(secret), sealed) << "each seal has its own nonce";
    EXPECT_EQ(unsealSecret(sealSecret("").value()), "");

    const Bytes box = Base64Fast::decode(sealed);
    EXPECT_TRUE(std::ranges::search(box, secret).empty());
    for (size_t place = 0; place < box.size(); ++place) {
        Bytes changed = box;
        // One flipped bit in any byte has to be enough.
        changed[place] ^= 1;
        EXPECT_FALSE(unsealSecret(Base64Fast::encode(changed))) << place;
        // Cuts off the changed byte too, which leaves an untouched beginning of the seal, from no
        // bytes to all but the last.
        changed.resize(place);
        EXPECT_FALSE(unsealSecret(Base64Fast::encode(changed))) << place;
    }
}
