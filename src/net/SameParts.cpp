#include "net/SameParts.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/base/Text.h"
#include "engine/gui/Data.h"
#include "engine/scene/Data.h"
#include <algorithm>
#include <set>

// The names and kinds of everything in a UI package that has a number. "" if the bundle holds no package.
static std::string PartsOf(const Bundle &bundle)
{
    gui::PackageData package;
    const auto bytes = bundle.Find("package");
    if(!bytes || !gui::Read(*bytes, package))
        return "";
    std::string parts = package.name;
    for(const gui::ComponentData &component : package.components)
    {
        parts += Format("\n{0}:{1}", component.name, int(component.kind));
        for(const gui::ElementData &element : component.elements)
            parts += Format(" {0}:{1}:{2}", element.name, int(element.kind), element.kind <= gui::Kind::ProgressBar ? element.source : "");
        for(const gui::ControllerData &controller : component.controllers)
            parts += " " + controller.name;
        for(const gui::TransitionData &transition : component.transitions)
            parts += " " + transition.name;
    }
    return parts;
}

// Whether both bundles store this file in the same format, whose version comes first. True if the packaged one has no such file.
static bool HasSameFormat(const Bundle &packaged, const Bundle &newer, const char *file)
{
    constexpr std::size_t version = sizeof(std::uint32_t);
    const auto own = packaged.Find(file), other = newer.Find(file);
    return !own || (other && own->size() >= version && other->size() >= version &&
                    std::equal(own->begin(), own->begin() + version, other->begin()));
}

static std::set<std::string> ModelsOf(const Bundle &bundle)
{
    std::set<std::string> names;
    scene::ModelsData models;
    if(const auto bytes = bundle.Find("models"); bytes && records::Read(*bytes, scene::modelsVersion, models))
        for(const scene::ModelData &model : models.models)
            names.insert(model.node.name);
    return names;
}

bool HasSameParts(const Bundle &packaged, const Bundle &newer)
{
    return HasSameFormat(packaged, newer, "models") && HasSameFormat(packaged, newer, "effects") &&
           std::ranges::includes(ModelsOf(newer), ModelsOf(packaged)) && PartsOf(packaged) == PartsOf(newer);
}
