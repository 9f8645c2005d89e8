#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <vector>

// A level in the form that the layout rules check: containers with their free space, and goods with the container they stand in. All
// lengths are half grid units, and containers are one unit wider on each side.

struct ContainerCell
{
    enum Type
    {
        Shelf = 1,
        Box = 2, // including the shelf under it
        DropShelf = 3
    };

    int x = 0, y = 0, width = 0, height = 0;
    int type = 0;
    int attachment = 0, attachmentDetail = 0; // function of the shelf, and its number
    int angle = 0, axis = 0;
    int unitX = 0, unitY = 0, unitWidth = 0, unitHeight = 0; // the shelf under a box

    bool IsXCross(int otherX, int otherWidth) const { return std::max(x, otherX) < std::min(x + width, otherX + otherWidth); }
    bool IsNotCross(int otherX, int otherWidth) const { return !IsXCross(otherX, otherWidth); }
    bool IsXCross(int pointX) const { return x <= pointX && pointX <= x + width; }
    bool IsYCross(int pointY) const { return y <= pointY && pointY <= y + height; }
    bool Contains(int pointX, int pointY) const { return x < pointX && pointX < x + width && y < pointY && pointY < y + height; }
    bool CanPutGoods(int goodsX, int goodsY, int goodsWidth, int goodsHeight) const
    {
        return goodsY == y + 1 && goodsX > x && goodsX + goodsWidth < x + width && goodsY + goodsHeight < y + height;
    }

    std::string ToRawString() const; // the fields, separated by commas
    std::string ToString() const;    // the fields with their names
};

struct GoodsCell
{
    enum Attachment
    {
        Ice = 1,
        Bomb = 2,
        Sticky = 3, // no level file uses this and the next one yet
        Chain = 4
    };

    int x = 0, y = 0, width = 0, height = 0;
    int layer = 0; // as in the file: 0 is at the back
    int type = 0;  // 1: goods
    int attachment = 0, attachmentDetail = 0;
    int kindId = 0; // fixed group

    std::string ToRawString() const;
    std::string ToString() const;
};

struct EditLevelInfo
{
    struct SizeCount
    {
        int width, height, count;
    };
    struct WidthGroup
    {
        int width, kinds;
    };

    int level = 0;
    int mapWidth = 30, mapHeight = 30, overScreenRow = 0;
    int layerCount = 0;
    std::vector<ContainerCell> containerInfos{};
    std::vector<GoodsCell> goodsInfos{};
    std::vector<SizeCount> goodsSizeCounts{};
    std::vector<WidthGroup> widthGroups{};        // requested number of kinds
    std::vector<std::array<int, 3>> sizeGroups{}; // width, height and number of kinds; no level file uses them yet

    void CalculateGoodsSizeInfo(); // from goodsInfos
};
