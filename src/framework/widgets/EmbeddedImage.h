// A picture that comes with the program and is there before any pack.
#pragma once

#include <memory>
#include <string>

class Folder;
class Image;

// A missing one is a single clear point, so that whoever places it need not ask.
std::shared_ptr<Image> embeddedImage(const Folder& install, const std::string& name);
