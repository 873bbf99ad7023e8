// The dialog that tells the player how the network failed.
#pragma once

#include <string>

struct ConnectionError {
    // Each way to fail has a drawing of its own.
    static constexpr const char *SERVER = "PopupsPack_2.PopupErrorServer",
                                *PURCHASE = "PopupsPack_2.PopupErrorBuy",
                                *FACEBOOK = "PopupsPack_2.PopupErrorFacebook";

    std::string error = SERVER;
    int title = 0; // which of its texts
};
