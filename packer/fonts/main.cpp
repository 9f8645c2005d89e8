// Packs the typefaces into the bundle "fonts". Each is reduced to the characters that the game needs and compressed separately, so that
// starting the game does not unpack the large ones.
#include "engine/assets/Bundle.h"
#include "engine/graphics/FontTable.h"
#include <hb-subset.h>
#include <iostream>
#include <memory>
#include <stdexcept>

namespace
{
template <auto destroy> struct Destroy
{
    void operator()(auto *thing) const { destroy(thing); }
};
template <class T, auto destroy> using Owned = std::unique_ptr<T, Destroy<destroy>>;

Bytes CutDown(const FontTable::Face &face)
{
    const Owned<hb_blob_t, hb_blob_destroy> file(hb_blob_create_from_file_or_fail(face.file.c_str()));
    if(!file)
        throw std::runtime_error(face.file + ": cannot be read");
    const Owned<hb_face_t, hb_face_destroy> whole(hb_face_create(file.get(), 0));
    const Owned<hb_subset_input_t, hb_subset_input_destroy> wanted(hb_subset_input_create_or_fail());
    for(const auto &[first, last] : face.characters)
        hb_set_add_range(hb_subset_input_unicode_set(wanted.get()), first, last);
    hb_subset_input_set_flags(wanted.get(), HB_SUBSET_FLAGS_NO_HINTING);
    const Owned<hb_face_t, hb_face_destroy> part(hb_subset_or_fail(whole.get(), wanted.get()));
    if(!part)
        throw std::runtime_error(face.file + ": not a font that can be cut down");
    const Owned<hb_blob_t, hb_blob_destroy> out(hb_face_reference_blob(part.get()));
    unsigned size = 0;
    const char *data = hb_blob_get_data(out.get(), &size);
    return Bytes(data, data + size);
}
}

int main(int, char **arguments)
try
{
    const std::string content = arguments[1], out = arguments[2];
    Bytes text;
    if(!ReadFile(content + "/fonts/fonts.txt", text))
        throw std::runtime_error(content + "/fonts/fonts.txt: cannot be read");
    const FontTable table({reinterpret_cast<const char *>(text.data()), text.size()});
    std::map<std::string, Bytes> files = {{"fonts.txt", text}};
    for(const auto &face : table.faces)
        files[face.name] = Bundle::Pack({{face.name, CutDown(face)}});
    const Bytes bundle = Bundle::Pack(files);
    if(!WriteFile(out + "/fonts.bundle", bundle.data(), bundle.size()))
        throw std::runtime_error(out + "/fonts.bundle: cannot be written");
}
catch(const std::exception &error)
{
    std::cerr << "fonts: " << error.what() << '\n';
    return 1;
}
