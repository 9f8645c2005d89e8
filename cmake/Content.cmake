# Everything authored lies in content/ and is packed into CONTENT_DIR, as bundles that the game loads, and GENERATED_DIR, as classes that
# it is compiled with. The sanitizer build takes both from the plain one.
set(CONTENT_FROM "" CACHE PATH "build folder whose packed content is used instead of packing again")
if(CONTENT_FROM)
    get_filename_component(from ${CONTENT_FROM} ABSOLUTE BASE_DIR ${CMAKE_SOURCE_DIR})
else()
    set(from ${CMAKE_BINARY_DIR})
endif()
set(CONTENT_DIR ${from}/content)
set(GENERATED_DIR ${from}/generated)
add_custom_target(content ALL)

# pack(NAME [LIBS...] [FROM FOLDERS...] [MAIN FILE] [MAKES FILES...] [ALSO PATHS...] [NEEDS FILES AND TARGETS...]): the program of all sources
# in packer/NAME turns content/NAME into files of CONTENT_DIR, again whenever either changes. FROM names further content folders that it
# reads; MAIN its only source, when the others are a library that tests use too; MAKES sources that are compiled afterwards; ALSO whole
# paths of more folders that it reads, which are no part of the game; NEEDS generated files and targets that must be up to date first.
# Called as: pack_NAME content/ CONTENT_DIR GENERATED_DIR ALSO...
function(pack name)
    if(CONTENT_FROM)
        add_custom_target(content_${name})
        return()
    endif()
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "MAIN" "FROM;MAKES;ALSO;NEEDS")
    if(arg_MAIN)
        set(sources ${arg_MAIN})
    else()
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/packer/${name}/[^.]*.cpp")
    endif()
    add_executable(pack_${name} ${sources})
    target_include_directories(pack_${name} PRIVATE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(pack_${name} PRIVATE packing ${arg_UNPARSED_ARGUMENTS})

    set(files)
    list(TRANSFORM arg_FROM PREPEND ${CMAKE_SOURCE_DIR}/content/)
    foreach(folder ${CMAKE_SOURCE_DIR}/content/${name} ${arg_FROM} ${arg_ALSO})
        file(GLOB_RECURSE more CONFIGURE_DEPENDS "${folder}/[^.#]*.*[^~ck]") # without what editors and Python leave: .#a.json, a.json~, a.bak, a.pyc
        list(APPEND files ${more})
    endforeach()
    set(stamp ${CMAKE_BINARY_DIR}/packed/${name})
    file(GENERATE OUTPUT ${stamp}.files CONTENT "${files}\n")   # changes when a file is deleted, which Ninja would not notice
    add_custom_command(OUTPUT ${stamp}
        COMMAND pack_${name} ${CMAKE_SOURCE_DIR}/content ${CONTENT_DIR} ${GENERATED_DIR} ${arg_ALSO}
        COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
        DEPENDS pack_${name} ${files} ${stamp}.files ${arg_NEEDS} COMMENT "Packing ${name}" VERBATIM)
    if(arg_MAKES)       # a step of their own, because Ninja lists all outputs of a step that fails
        add_custom_command(OUTPUT ${arg_MAKES} COMMAND ${CMAKE_COMMAND} -E true DEPENDS ${stamp} COMMENT "Finding changed classes" VERBATIM)
    endif()
    add_custom_target(content_${name} DEPENDS ${stamp} ${arg_MAKES})
    add_dependencies(content content_${name})
endfunction()
