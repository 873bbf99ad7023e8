// Which channels of the log are written, and from which priority up.
#pragma once

void setUpLog();
