#pragma once
#include "engine/base/Geometry.h"
#include "engine/graphics/Picture.h"
#include <librsvg/rsvg.h>
#include <stdexcept>
#include <string>

// Draws a document into a square picture, scaled to fill `place`, which may extend beyond the picture.
inline Picture DrawSvg(const std::string &file, int size, Rect place)
{
    GError *error = nullptr;
    Picture picture(size, size);
    RsvgHandle *drawing = rsvg_handle_new_from_file(file.c_str(), &error);
    if(drawing)
    {
        cairo_surface_t *surface = cairo_image_surface_create_for_data(picture.pixels.data(), CAIRO_FORMAT_ARGB32, size, size, size * 4);
        cairo_t *canvas = cairo_create(surface);
        const RsvgRectangle rectangle{place.x, place.y, place.width, place.height};
        rsvg_handle_render_document(drawing, canvas, &rectangle, &error);
        cairo_destroy(canvas);
        cairo_surface_destroy(surface);
        g_object_unref(drawing);
    }
    if(error)
        throw std::runtime_error(file + ": " + error->message);
    for(std::size_t i = 0; i < picture.pixels.size(); i += 4) // blue stands first there
        std::swap(picture.pixels[i], picture.pixels[i + 2]);
    return picture;
}
