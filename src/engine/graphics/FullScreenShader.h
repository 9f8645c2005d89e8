#pragma once

// The vertex shader of a pass over the whole target: draw three vertices without a buffer. `place` runs from 0 to 1 across the target.
inline constexpr const char *fullScreenVertexShader = R"(
out vec2 place;
void main()
{
    place = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
)";
