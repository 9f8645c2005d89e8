/*
 * Collects the pictures of a package and turns them into pages of pixels. Need, Add and Alias just
 * record prints; the work happens in Finish, which draws each print or takes it from the cache,
 * trims clear edges, places equal pictures once, packs them on pages and writes the records that
 * tell where each one lies. Finish has to come last, because the largest scale and the aliases of
 * each picture must be known by then.
 */
#include "packer/ui/Sheet.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

static constexpr int border = 4; // pixels around each picture that repeat its edge, so that neighbours do not mix when it is drawn smaller

// The game loads a whole page when it draws one picture of it, so pages are small and a large picture has one of its own.
static constexpr int sharedPage = 512;       // pixels a side
static constexpr int largestShared = 40'000; // pixels of a picture
static constexpr int pageStep = 16;          // page sizes are multiples of it, so that their smaller copies halve evenly

std::string Sheet::Need(const std::string &name, const Drawing &drawing, float scale)
{
    Print &print = prints[name];
    // The print may exist without SVG if Alias came first, so its aliases are carried over. The
    // limit is 8 pixels per unit unless the drawing sets a largest size: 512 with a longer side of
    // 256 gives 2.
    if(print.svg.empty())
        print = {drawing.svg,
                 {0, 0, drawing.size.x, drawing.size.y},
                 0,
                 drawing.largest > 0 ? drawing.largest / std::max(drawing.size.x, drawing.size.y) : 8.f,
                 {drawing.left, drawing.top, drawing.right, drawing.bottom},
                 drawing.repeat,
                 print.aliases};
    // The largest request wins, rounded up to sixteenths: 0.3 becomes 0.3125. The limit is applied
    // last and may cut below the request.
    print.scale = std::min(std::max(print.scale, std::ceil(scale * 16) / 16), print.limit);
    return name;
}

std::string Sheet::Add(const std::string &name, const std::string &svg, Rect part, float scale)
{
    scale = std::ceil(scale * 16) / 16;
    // The same drawing at the same scale is kept once, so the returned name can be that of an
    // earlier one; callers must use it.
    const auto [at, fresh] = names.try_emplace(Fingerprint(Format("{0} {1}", scale, svg)), name);
    if(fresh)
        prints[name] = {svg, part, scale};
    return at->second;
}

void Sheet::Alias(const std::string &name, const std::string &alias) { prints[name].aliases.push_back(alias); }

namespace
{
struct Stamp // a picture to be placed on a page
{
    std::string group; // pictures of one group are usually shown together
    Picture picture;
    int cutX = 0, cutY = 0, width = 0, height = 0; // the part without the clear border
    int page = 0, x = 0, y = 0;
};

struct PageSize
{
    int width = 0, height = 0;
};
}

// The group of a picture: the kit that all screens share, a folder of icons, or the drawings of a component.
static std::string GroupOf(const std::string &name)
{
    // "panel" gives "kit", "ui/duck" gives "icons ui" and "Shop#3" gives "of Shop". The prefixes
    // keep a folder and a component of the same name apart.
    const std::size_t cut = name.find_first_of("/#");
    if(cut == name.npos)
        return "kit";
    return (name[cut] == '/' ? "icons " : "of ") + name.substr(0, cut);
}

// Leaves some clear pixels, which smooth the edge of a turned picture.
static void Trim(Stamp &stamp)
{
    constexpr int rim = 2;
    // Starts inside out, so the first visible pixel sets all four sides, and right stays 0 if
    // there is none.
    int left = stamp.picture.width, top = stamp.picture.height, right = 0, bottom = 0;
    for(int y = 0; y < stamp.picture.height; ++y)
        for(int x = 0; x < stamp.picture.width; ++x)
            if(stamp.picture.At(x, y)[3])
            {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    // An entirely clear picture keeps a pixel, so that no later step meets an empty one.
    if(right == 0)
        left = top = 0, right = bottom = 1;
    // Visible columns 10 to 19 of 100 give left 8 and right 22, a width of 14.
    left = std::max(0, left - rim), right = std::min(stamp.picture.width, right + rim);
    top = std::max(0, top - rim), bottom = std::min(stamp.picture.height, bottom + rim);
    stamp.cutX = left, stamp.cutY = top, stamp.width = right - left, stamp.height = bottom - top;
}

// Places the pictures group by group, the highest first, each as far up as it fits. A group begins on the page where the previous one
// ended. Returns the used size of each page.
static std::vector<PageSize> FillSharedPages(const std::vector<Stamp *> &stamps)
{
    struct Edge // the lower edge of the placed pictures, from x to the next one's x
    {
        int x, y;
    };
    std::vector<std::size_t> order(stamps.size());
    std::iota(order.begin(), order.end(), 0);
    // Groups rise and heights fall, because a and b are swapped in the second place. A stable sort
    // keeps equal ones in the order given, so the same content gives the same pages.
    std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) {
        return std::tie(stamps[a]->group, stamps[b]->height) < std::tie(stamps[b]->group, stamps[a]->height);
    });
    std::string group;
    int firstPage = 0;
    std::vector<std::vector<Edge>> pages;
    std::vector<PageSize> sizes;
    for(const std::size_t i : order)
    {
        Stamp &stamp = *stamps[i];
        const int w = stamp.width + 2 * border, h = stamp.height + 2 * border;
        if(stamp.group != group && !pages.empty())
            firstPage = int(pages.size()) - 1;
        group = stamp.group;
        Edge best{0, sharedPage};
        // This ends because LayOut passes pictures that fit on an empty page; a larger one would
        // add pages for ever.
        for(stamp.page = firstPage;; ++stamp.page)
        {
            if(stamp.page == int(pages.size()))
            {
                // The edge at sharedPage is a stop: nothing is placed from it, and it ends the
                // scans over x.
                pages.push_back({{0, 0}, {sharedPage, 0}});
                sizes.emplace_back();
            }
            const std::vector<Edge> &edges = pages[stamp.page];
            for(std::size_t from = 0; from + 1 < edges.size() && edges[from].x + w <= sharedPage; ++from)
            {
                // A picture that spans several edges has to start below the lowest of them.
                int y = 0;
                for(std::size_t at = from; edges[at].x < edges[from].x + w; ++at)
                    y = std::max(y, edges[at].y);
                // Strictly less, so of equally high places the leftmost wins.
                if(y < best.y && y + h <= sharedPage)
                    best = {edges[from].x, y};
            }
            if(best.y < sharedPage)
                break;
        }
        std::vector<Edge> &edges = pages[stamp.page];
        int after = 0; // the used height of the page after this group
        for(const Edge &edge : edges)
            if(edge.x <= best.x + w)
                after = edge.y;
        // The picture replaces the edges above it. On an empty page, w=100 and h=50 turn {0,0}
        // into {0,50} and {100,0}: beyond the picture the former height, kept in after, goes on.
        // The stop at sharedPage stays.
        std::erase_if(edges, [&](const Edge &edge) { return edge.x >= best.x && edge.x <= best.x + w && edge.x < sharedPage; });
        edges.push_back({best.x, best.y + h});
        if(best.x + w < sharedPage)
            edges.push_back({best.x + w, after});
        std::sort(edges.begin(), edges.end(), [](const Edge &a, const Edge &b) { return a.x < b.x; });
        stamp.x = best.x + border, stamp.y = best.y + border;
        PageSize &size = sizes[stamp.page];
        size = {std::max(size.width, best.x + w), std::max(size.height, best.y + h)};
    }
    return sizes;
}

static std::vector<PageSize> LayOut(const std::vector<Stamp *> &stamps)
{
    std::vector<Stamp *> small, large;
    for(Stamp *stamp : stamps)
    {
        // 200 by 200 is exactly 40,000 and shares a page; 510 by 10 has few pixels but is 518 wide
        // with its borders, so it gets its own.
        const bool fits = std::max(stamp->width, stamp->height) + 2 * border <= sharedPage;
        (fits && stamp->width * stamp->height <= largestShared ? small : large).push_back(stamp);
    }
    std::vector<PageSize> sizes = FillSharedPages(small);
    // Large pictures come after the shared pages, whose numbers are already stored in the stamps.
    for(Stamp *stamp : large)
    {
        stamp->page = int(sizes.size());
        stamp->x = stamp->y = border;
        sizes.push_back({stamp->width + 2 * border, stamp->height + 2 * border});
    }
    const auto roundUp = [](int pixels) { return (pixels + pageStep - 1) / pageStep * pageStep; };
    for(PageSize &size : sizes)
        size = {roundUp(size.width), roundUp(size.height)};
    return sizes;
}

static void PutOn(Picture &page, const Stamp &stamp)
{
    for(int y = -border; y < stamp.height + border; ++y)
    {
        // Rows beyond the picture repeat its first or last one: y = -3 reads row 0. The stamp's x
        // and y are at least border, so the copies stay on the page.
        const int from = stamp.cutY + std::clamp(y, 0, stamp.height - 1);
        std::memcpy(page.At(stamp.x, stamp.y + y), stamp.picture.At(stamp.cutX, from), std::size_t(stamp.width) * 4);
        for(int x = 1; x <= border; ++x)
        {
            std::memcpy(page.At(stamp.x - x, stamp.y + y), stamp.picture.At(stamp.cutX, from), 4);
            std::memcpy(page.At(stamp.x + stamp.width - 1 + x, stamp.y + y), stamp.picture.At(stamp.cutX + stamp.width - 1, from), 4);
        }
    }
}

void Sheet::Finish(Cache &cache, gui::PackageData &package, std::map<std::string, Bytes> &files)
{
    std::vector<const std::pair<const std::string, Print> *> list;
    for(const auto &print : prints)
        list.push_back(&print);

    // Sized before the loop: each call fills its own stamp and mark, and the pointers to stamps
    // taken further down stay valid.
    std::vector<Stamp> stamps(list.size());
    std::vector<std::string> marks(list.size());
    ForAll(list.size(), [&](std::size_t i) {
        const Print &print = list[i]->second;
        Stamp &stamp = stamps[i];
        // Rounding can give 0 for a very thin picture, hence at least one pixel.
        const int width = std::max(1, int(std::lround(print.part.width * print.scale))),
                  height = std::max(1, int(std::lround(print.part.height * print.scale)));
        marks[i] = Fingerprint(Format("{0} {1} {2}", width, height, print.svg));
        const Bytes drawn = cache.Get(marks[i], [&] { return Rasterise(print.svg, print.part, width, height).Pack(); });
        if(!stamp.picture.Unpack(drawn))
            throw Mistake(list[i]->first + ": damaged in the cache: remove the build folder's packed/cache");
        stamp.group = GroupOf(list[i]->first);
        stamp.width = width, stamp.height = height;
        // Corners are measured from the full edges of a picture, and a repeating one needs its
        // whole area, so neither is trimmed.
        if(print.corners[0] + print.corners[1] + print.corners[2] + print.corners[3] + print.repeat == 0)
            Trim(stamp);
    });

    // Equal pictures are placed once
    std::vector<std::size_t> same(list.size());
    // Marks a, b, a make same 0, 1, 0, and fresh holds the first two stamps.
    std::map<std::string, std::size_t> first;
    std::vector<Stamp *> fresh;
    for(std::size_t i = 0; i < list.size(); ++i)
        if((same[i] = first.try_emplace(marks[i], i).first->second) == i)
            fresh.push_back(&stamps[i]);

    const std::vector<PageSize> sizes = LayOut(fresh);
    for(std::size_t i = 0; i < list.size(); ++i)
    {
        const Print &print = list[i]->second;
        const Stamp &stamp = stamps[same[i]];
        // Units per pixel, from the untrimmed size: 100 units drawn 200 pixels wide give 0.5, so a
        // cut of 20 pixels is an offset of 10.
        const float unitX = print.part.width / stamp.picture.width, unitY = print.part.height / stamp.picture.height;
        gui::PictureData data;
        data.name = list[i]->first;
        data.page = stamp.page;
        data.place = {float(stamp.x), float(stamp.y), float(stamp.width), float(stamp.height)};
        data.size = print.part.Size();
        data.offset = {stamp.cutX * unitX, stamp.cutY * unitY};
        data.part = {stamp.width * unitX, stamp.height * unitY};
        data.left = print.corners[0], data.top = print.corners[1], data.right = print.corners[2], data.bottom = print.corners[3];
        data.repeat = print.repeat;
        package.pictures.push_back(data);
        for(const std::string &alias : print.aliases)
        {
            // An alias is one more record for the same place and takes no space on the page.
            data.name = alias;
            package.pictures.push_back(data);
        }
    }

    package.pages = int(sizes.size());
    std::vector<Bytes> pages(sizes.size());
    ForAll(sizes.size(), [&](std::size_t page) {
        // The key is made of the page's size and the mark and position of each picture on it, so a
        // page where these are unchanged can come from the cache.
        std::string content = Format("{0} {1}", sizes[page].width, sizes[page].height);
        for(std::size_t i = 0; i < list.size(); ++i)
            if(same[i] == i && stamps[i].page == int(page))
                content += Format(" {0} {1} {2}", marks[i], stamps[i].x, stamps[i].y);
        pages[page] = cache.Get(Fingerprint(content), [&] {
            Picture picture(sizes[page].width, sizes[page].height);
            for(const Stamp *stamp : fresh)
                if(stamp->page == int(page))
                    PutOn(picture, *stamp);
            return picture.Pack();
        });
    });
    for(std::size_t page = 0; page < pages.size(); ++page)
        files["page" + std::to_string(page)] = std::move(pages[page]);
}
