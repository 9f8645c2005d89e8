#pragma once
#include <compare>
#include <cstdint>
#include <memory>

class Shader;

// The features that a draw call of a Canvas uses. Its shader contains only these, because a software driver executes every branch.
struct CanvasNeeds
{
    std::uint8_t textures = 0;
    bool distance = false, grey = false, mask = false, shape = false;
    auto operator<=>(const CanvasNeeds &) const = default;
};

std::unique_ptr<Shader> MakeShader(const CanvasNeeds &needs);
