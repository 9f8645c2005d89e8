// Packs the typefaces into the bundle "fonts". Each is reduced to the characters that the game needs and compressed separately, so that
// starting the game does not unpack the large ones.
#include "data/tables/Csv.h"
#include "data/tables/LanguageInfo.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/graphics/FontTable.h"
#include "packer/Cache.h"
#include <algorithm>
#include <hb-subset.h>
#include <iostream>
#include <memory>
#include <stdexcept>

namespace
{
// Both limits belong to the range. InUse and CutDown have to agree on it, since CutDown empties
// the range and fills in what InUse has found.
constexpr char32_t firstChinese = 0x3400, lastChinese = 0x9fff;

// A deleter without state, so that unique_ptr can release HarfBuzz objects. unique_ptr does not
// call it for null.
template <auto destroy> struct Destroy
{
    void operator()(auto *thing) const { destroy(thing); }
};
template <class T, auto destroy> using Owned = std::unique_ptr<T, Destroy<destroy>>;

using Characters = Owned<hb_set_t, hb_set_destroy>;

// The Chinese characters in the texts of a language
Characters InUse(const std::string &content, const std::string &language)
{
    // Ties a language to the column with its texts. The second part is a pointer to a member,
    // which row.*column->second applies to each row below. Another language with a native face cut
    // down to its texts needs an entry here.
    static constexpr std::pair<std::string_view, std::string LanguageInfo::*> columns[] = {{"JA", &LanguageInfo::Japanese},
                                                                                           {"ZH", &LanguageInfo::TraditionalChinese}};
    const auto column = std::ranges::find(columns, language, &std::pair<std::string_view, std::string LanguageInfo::*>::first);
    if(column == std::end(columns))
        throw std::runtime_error("no texts are known for the native face of " + language);
    Characters found(hb_set_create());
    for(const auto &entry : std::filesystem::directory_iterator(content + "/texts"))
    {
        Bytes text;
        std::vector<std::string> findings; // reported when the tables are packed
        if(!IsSource(entry, ".csv") || !ReadFile(entry.path(), text))
            continue;
        for(const auto &row : Csv::Read<LanguageInfo>(entry.path(), {reinterpret_cast<const char *>(text.data()), text.size()}, findings))
            for(const char32_t c : ToCharacters(row.*column->second))
                if(c >= firstChinese && c <= lastChinese)
                    hb_set_add(found.get(), c);
    }
    return found;
}

// `chinese`: the only Chinese characters that are kept; null: all
Bytes CutDown(const FontTable::Face &face, const hb_set_t *chinese)
{
    const std::string path = face.file.substr(0, face.file.find('#')); // file.ttc#3 is the fourth face in a collection
    // Without a '#', find returns npos and substr keeps the whole name, so the first face is
    // taken.
    const int index = path == face.file ? 0 : std::stoi(face.file.substr(path.size() + 1));
    const Owned<hb_blob_t, hb_blob_destroy> file(hb_blob_create_from_file_or_fail(path.c_str()));
    if(!file)
        throw std::runtime_error(path + ": cannot be read");
    const Owned<hb_face_t, hb_face_destroy> whole(hb_face_create(file.get(), unsigned(index)));
    const Owned<hb_subset_input_t, hb_subset_input_destroy> wanted(hb_subset_input_create_or_fail());
    // This set belongs to wanted and goes with it, so it has no owner of its own here.
    hb_set_t *const characters = hb_subset_input_unicode_set(wanted.get());
    for(const auto &[first, last] : face.characters)
        hb_set_add_range(characters, first, last);
    if(chinese)
    {
        // The order matters: first the whole range is removed, then the characters in use are put
        // back. The union also adds those that face.characters does not list.
        hb_set_del_range(characters, firstChinese, lastChinese);
        hb_set_union(characters, chinese);
    }
    hb_subset_input_set_flags(wanted.get(), HB_SUBSET_FLAGS_NO_HINTING);
    hb_set_t *const names = hb_subset_input_set(wanted.get(), HB_SUBSET_SETS_NAME_ID);
    // HarfBuzz fills this set with defaults of its own, so it is emptied before the wanted names
    // are added.
    hb_set_clear(names);
    for(const hb_codepoint_t notice : {0, 13, 14}) // copyright and licence; a changed font may not keep its reserved name
        hb_set_add(names, notice);
    // The result is null if cutting down fails, which the next check turns into an error with the
    // name of the face.
    const Owned<hb_face_t, hb_face_destroy> part(hb_subset_or_fail(whole.get(), wanted.get()));
    if(!part)
        throw std::runtime_error(face.file + ": not a font that can be cut down");
    const Owned<hb_blob_t, hb_blob_destroy> out(hb_face_reference_blob(part.get()));
    unsigned size = 0;
    const char *data = hb_blob_get_data(out.get(), &size);
    // Copied, because the data belongs to the blob, which is released on return.
    return Bytes(data, data + size);
}
}

int main(int, char **arguments)
try
{
    const std::string content = arguments[1], out = arguments[2];
    const std::string text = ReadText(content + "/fonts/fonts.txt");
    const FontTable table(text);
    // The table goes into the bundle as ReadText returned it, so without carriage returns.
    std::map<std::string, Bytes> files = {{"fonts.txt", {text.begin(), text.end()}}};
    // Counted by index, because the natives refer to faces by their number.
    for(int i = 0; i < int(table.faces.size()); ++i)
    {
        const FontTable::Face &face = table.faces[i];
        // If several natives name the same face, the first one decides.
        const auto native = std::ranges::find(table.natives, i, &FontTable::Native::face);
        const bool onlyTexts = native != table.natives.end() && native->onlyTexts;
        // Stays null for a face that is not limited to the texts, which tells CutDown to leave its
        // Chinese characters alone.
        const Characters inUse = onlyTexts ? InUse(content, native->language) : nullptr;
        // A bundle of one entry inside the outer bundle, so a reader looks up the name of the face
        // twice.
        files[face.name] = Bundle::Pack({{face.name, CutDown(face, inUse.get())}});
    }
    const Bytes bundle = Bundle::Pack(files);
    // Written in every run, even if the bytes are the same as before.
    if(!WriteFile(out + "/fonts.bundle", bundle.data(), bundle.size()))
        throw std::runtime_error(out + "/fonts.bundle: cannot be written");
}
catch(const std::exception &error)
{
    std::cerr << "fonts: " << error.what() << '\n';
    return 1;
}
