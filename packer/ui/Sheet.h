#pragma once
#include "engine/gui/Data.h"
#include "packer/Cache.h"
#include "packer/ui/Drawings.h"

// The pictures of one package, drawn at the largest size at which they are shown and arranged on atlas pages.
class Sheet
{
public:
    // Both return the name of the picture on the sheet. Scale: pixels per unit.
    std::string Need(const std::string &name, const Drawing &drawing, float scale);
    std::string Add(const std::string &name, const std::string &svg, Rect part, float scale);
    void Alias(const std::string &name, const std::string &alias); // a second name for a picture of this sheet

    void Finish(Cache &cache, gui::PackageData &package, std::map<std::string, Bytes> &files);

private:
    struct Print
    {
        std::string svg;
        Rect part;
        float scale = 0, limit = 8;
        float corners[4] = {}, repeat = 0;
        std::vector<std::string> aliases{};
    };
    std::map<std::string, Print> prints;
    std::map<std::string, std::string> names; // of own drawings, by what they show
};
