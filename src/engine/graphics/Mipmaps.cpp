/*
 * Builds the chain of ever smaller copies on the processor and writes each into the level with its
 * index, in one layer of an array texture or in a plain one.
 */
#include "engine/graphics/Mipmaps.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Texture.h"
#include <epoxy/gl.h>
#include <limits>

void UploadWithMipmaps(const Texture &texture, Picture picture, int layer)
{
    // The limit is out of reach: halving ends at 1 x 1.
    const std::vector<Picture> sizes = Picture::WithSmaller(std::move(picture), std::numeric_limits<int>::max());
    texture.Bind(0);
    for(int level = 0; const Picture &size : sizes)
    {
        if(texture.options.layers)
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, size.width, size.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            size.pixels.data());
        else
            glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, size.width, size.height, GL_RGBA, GL_UNSIGNED_BYTE, size.pixels.data());
        ++level;
    }
}
