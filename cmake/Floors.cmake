# floor(NAME FOLDER [EXCEPT PATHS...]): the library NAME of all sources in FOLDER.
function(floor name folder)
    cmake_parse_arguments(PARSE_ARGV 2 arg "" "" "EXCEPT")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    foreach(path ${arg_EXCEPT})
        list(FILTER sources EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${path}")
    endforeach()
    add_library(${name} STATIC ${CMAKE_BINARY_DIR}/Empty.cpp ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
endfunction()

# The standard headers that nearly every file includes, compiled once.
set(common_headers <algorithm> <array> <cmath> <coroutine> <functional> <map> <memory> <optional> <set> <span> <string> <unordered_map> <vector>
    <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
set(gameplay_options $<IF:$<BOOL:${QUICK}>,-O0,-O1> -D_REENTRANT) # some libraries define it, and a precompiled header must agree
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/Empty.cpp CONTENT "")
add_library(gameplay_headers OBJECT ${CMAKE_BINARY_DIR}/Empty.cpp)
target_precompile_headers(gameplay_headers PRIVATE ${common_headers})
target_compile_options(gameplay_headers PRIVATE ${gameplay_options})

# gameplay_code(NAMES...): these libraries are large and take little of a frame's time, so they are built for a short compile time.
function(gameplay_code)
    foreach(name ${ARGV})
        target_precompile_headers(${name} REUSE_FROM gameplay_headers)
        target_compile_options(${name} PRIVATE ${gameplay_options})
    endforeach()
endfunction()

# whole(NAME): programs get all of the library, also what they do not refer to. For screens and activities, which register themselves.
function(whole name)
    target_link_options(${name} INTERFACE "SHELL:-Wl,--whole-archive $<TARGET_FILE:${name}> -Wl,--no-whole-archive")
endfunction()
