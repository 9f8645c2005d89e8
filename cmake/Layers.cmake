# layer(NAME FOLDER [EXCEPT PATHS...]): the library NAME of all sources in FOLDER. Editors keep files such as .#Game.cpp beside them.
function(layer name folder)
    cmake_parse_arguments(PARSE_ARGV 2 arg "" "" "EXCEPT")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/${folder}/[^.]*.cpp")
    foreach(path ${arg_EXCEPT})
        list(FILTER sources EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${path}")
    endforeach()
    add_library(${name} STATIC ${CMAKE_BINARY_DIR}/Empty.cpp ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
endfunction()

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/Empty.cpp CONTENT "")

# Headers that are precompiled: those that nearly every file includes, and the expensive ones that most screens include.
set(common_headers <algorithm> <array> <cmath> <coroutine> <functional> <map> <memory> <optional> <set> <span> <string> <unordered_map> <vector>
    <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
set(gui_headers <engine/gui/Button.h> <engine/gui/List.h> <engine/gui/Picture.h> <engine/gui/Stage.h> <engine/gui/Text.h> <engine/gui/Transition.h>)
set(screen_headers ${gui_headers} <data/config/ConfigManager.h> <frame/EventComponent.h> <frame/ui/ScreenOf.h> <data/player/PlayerRecord.h>
    <activities/core/ActivityBase.h>)

# clang also finds the precompiled header beside the one that is included. Its full path in the command would keep ccache from sharing
# compiled files between checkouts.
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include <PCH_HEADER>)
endif()

# precompiled(NAME HEADERS...): a target that only precompiles the common headers and these, for other targets to reuse.
function(precompiled name)
    add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/Empty.cpp)
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/src)
    target_precompile_headers(${name} PRIVATE ${common_headers} ${ARGN})
    set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/pch-checksum.sh)
    if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
        target_compile_options(${name} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
    endif()
endfunction()

# gameplay_code(NAMES... HEADERS ...): these libraries are large and take little of a frame's time, so they are built for a short compile
# time, with one precompiled header between them.
function(gameplay_code first)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "HEADERS")
    set(headers ${first}_headers)
    precompiled(${headers} ${arg_HEADERS})
    foreach(name ${headers} ${first} ${arg_UNPARSED_ARGUMENTS})
        # Some libraries define _REENTRANT, and a precompiled header must agree with its users.
        target_compile_options(${name} PRIVATE $<IF:$<OR:$<BOOL:${QUICK}>,$<BOOL:${SANITIZE}>>,-O0,-O1> -D_REENTRANT)
        if(NOT name STREQUAL headers)
            target_precompile_headers(${name} REUSE_FROM ${headers})
        endif()
    endforeach()
endfunction()

# whole(NAME): programs get all of the library, also what they do not refer to. For screens and activities, which register themselves.
function(whole name)
    target_link_options(${name} INTERFACE "SHELL:-Wl,--whole-archive \"$<TARGET_FILE:${name}>\" -Wl,--no-whole-archive")
endfunction()
