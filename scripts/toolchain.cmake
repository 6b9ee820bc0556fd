# Compiler settings and helpers shared by every target.

option(VISTREL_WERROR "Treat warnings as errors" OFF)
set(VISTREL_SANITIZE "" CACHE STRING "Sanitizers for the game and its tests, e.g. address,undefined")

set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2")

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers $<$<BOOL:${VISTREL_WERROR}>:-Werror>)
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    # The first fires inside libstdc++ 12's stable_sort, the second on typeid(*smartPointer).
    add_compile_options(-Wno-deprecated-declarations -Wno-potentially-evaluated-expression)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_CURRENT_LIST_DIR}/compile-cached ${CMAKE_SOURCE_DIR})
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        add_compile_options(-fpch-preprocess)
    else()
        # Clang writes dates and paths into a precompiled header, and ccache hashes them. So it gets no date,
        # and each target's Precompiled.h by the include path.
        set(CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH
            -Xclang -emit-pch -Xclang -fno-pch-timestamp -Xclang -include -Xclang Precompiled.h -x c++-header)
        set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
    endif()
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# Links a target privately with the named pkg-config packages.
function(use_packages target)
    foreach(package ${ARGN})
        pkg_check_modules(${package} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${package})
        target_link_libraries(${target} PRIVATE PkgConfig::${package})
    endforeach()
endfunction()

function(sanitize target)
    if(VISTREL_SANITIZE)
        target_compile_options(${target} PRIVATE -fsanitize=${VISTREL_SANITIZE} -fno-sanitize-recover=all
                               -fno-omit-frame-pointer)
        # The checks' records are full of addresses. At a fixed place they need not be relocated for each test.
        target_link_options(${target} PRIVATE -fsanitize=${VISTREL_SANITIZE}
                            $<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:-no-pie>)
    endif()
endfunction()
