// The readable name behind one that the compiler has made, such as "_ZN5Board4swapEv" or that of a type_info.
#pragma once

#include <string>

std::string demangled(const std::string& symbol); // itself where it is no such name
