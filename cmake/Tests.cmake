# Test programs run in the build folder, wherever they are started (tests/support/WorkingFolder.cpp), so their paths are relative to it.
file(RELATIVE_PATH test_source_dir ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
file(RELATIVE_PATH test_content_dir ${CMAKE_BINARY_DIR} ${CONTENT_DIR})

# Without the ASAN_OPTIONS, the leak checker itself crashes when the graphics driver's thread-local memory has an address that it misreads.
set(test_environment SDL_VIDEODRIVER=offscreen ASAN_OPTIONS=intercept_tls_get_addr=0
    LSAN_OPTIONS=suppressions=${test_source_dir}/tests/driver-leaks.txt)

add_library(test_options INTERFACE)
target_link_libraries(test_options INTERFACE GTest::gtest)
target_include_directories(test_options INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(test_options INTERFACE -O0)      # the code under test is optimised; the tests only need to compile fast
target_compile_options(test_options INTERFACE -Wno-dangling-else)       # g++ takes an EXPECT_EQ after an if without braces for one
target_compile_options(test_options INTERFACE -fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=) # failures name files from the checkout's folder on
target_compile_definitions(test_options INTERFACE _REENTRANT SOURCE_DIR="${test_source_dir}" CONTENT_DIR="${test_content_dir}")

# Precompiled headers: one for the tests of the lower layers, one for those of the whole game.
set(test_library_headers <filesystem> <fstream> <thread> <gtest/gtest.h>)
precompiled(test_headers ${test_library_headers})
precompiled(game_test_headers ${test_library_headers} ${screen_headers})
target_link_libraries(test_headers PRIVATE test_options)
target_link_libraries(game_test_headers PRIVATE test_options)

add_library(working_folder OBJECT ${CMAKE_SOURCE_DIR}/tests/support/WorkingFolder.cpp)
target_compile_definitions(working_folder PRIVATE BUILD_DIR="${CMAKE_BINARY_DIR}")
target_include_directories(working_folder PRIVATE ${CMAKE_SOURCE_DIR}/src)

# tests_of(FOLDER LIBS... [SHARES N]): one test program of all sources in tests/FOLDER, named test_FOLDER with "_" for "/". A slow one runs in
# N shares side by side.
function(tests_of folder)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "SHARES" "")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/tests/${folder}/[^.]*.cpp")
    if(NOT sources)
        return()
    endif()
    string(REPLACE / _ folder ${folder})
    add_executable(test_${folder} ${sources})
    target_link_libraries(test_${folder} PRIVATE ${arg_UNPARSED_ARGUMENTS} test_options working_folder GTest::gtest_main)
    if(whole_game IN_LIST arg_UNPARSED_ARGUMENTS)
        target_precompile_headers(test_${folder} REUSE_FROM game_test_headers)
    else()
        target_precompile_headers(test_${folder} REUSE_FROM test_headers)
    endif()
    add_dependencies(test_${folder} content)
    if(NOT arg_SHARES)
        set(arg_SHARES 1)
    endif()
    foreach(share RANGE 1 ${arg_SHARES})
        set(name ${folder})
        if(arg_SHARES GREATER 1)
            set(name ${folder}-${share})
        endif()
        math(EXPR index "${share} - 1")
        add_test(NAME ${name} COMMAND test_${folder} WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
        set_property(TEST ${name} PROPERTY TIMEOUT $<IF:$<BOOL:${SANITIZE}>,1800,900>)
        set_property(TEST ${name} PROPERTY ENVIRONMENT ${test_environment} GTEST_TOTAL_SHARDS=${arg_SHARES} GTEST_SHARD_INDEX=${index})
    endforeach()
endfunction()
