#pragma once

class Texture;
struct Picture;

// Fills all levels of one layer of a colour texture with mipmaps. The picture has the texture's size. The smaller levels are made on the
// processor: to generate them, a software driver would first compile shaders for a tenth of a second.
void UploadWithMipmaps(const Texture &texture, Picture picture, int layer = 0);
