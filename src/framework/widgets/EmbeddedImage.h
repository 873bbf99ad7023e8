// A picture that comes with the program and is there before any pack.
#pragma once

#include <memory>
#include <string>
#include <vector>

class Folder;
class Image;
class Texture;

// Decodes these in the background, so that whoever asks for them first need not wait.
void prepareEmbeddedPictures(const Folder& install, const std::vector<std::string>& names);
// None where it is missing or broken.
std::shared_ptr<Texture> embeddedTexture(const Folder& install, const std::string& name);

// A missing one is a single clear point, so that whoever places it need not ask.
std::shared_ptr<Image> embeddedImage(const Folder& install, const std::string& name);
