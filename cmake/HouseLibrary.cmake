# One folder is one library: house_library(effects USES dsp LINKS PkgConfig::FFTW)
# takes every source below the current folder. USES names the libraries of the house that this one
# may include; LINKS names what comes from outside.
# A dozen sources are compiled as one, since reading the headers takes far longer than the rest. So
# names in unnamed namespaces are unique in the whole library, unless it says APART. The preset
# "debug" compiles each on its own.
function(house_library name)
    cmake_parse_arguments(ARG "APART" "" "USES;LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_LINKS})
    if(NOT ARG_APART)
        house_unite(${name})
    endif()
    house_headers(${name})
endfunction()

function(house_unite target)
    set_target_properties(${target} PROPERTIES
        UNITY_BUILD ${VOXARI_UNITE} UNITY_BUILD_BATCH_SIZE 12)
    target_compile_options(${target} PRIVATE -Wno-subobject-linkage)  # it takes sources for headers
endfunction()

# Adds the named folders below src/, in this order.
macro(house_floor)
    foreach(library ${ARGV})
        add_subdirectory(src/${library})
    endforeach()
endmacro()

# An include folder of its own: "engine/CFx.h" is not found unless USES names engine.
function(house_headers name)
    set(include ${CMAKE_BINARY_DIR}/include/${name})
    file(MAKE_DIRECTORY ${include})
    file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR} ${include}/${name} SYMBOLIC)
    target_include_directories(${name} PUBLIC ${include})
endfunction()

# The tests of one library: every source below tests/NAME becomes one program, test_NAME.
# With SHARDS it runs as so many processes side by side, each with its share of the tests. Those that
# need a quiet machine are named by a pattern after QUIET, and run while no other test does, each in a
# process of its own: libjack ends threads that hold a lock of the C library, which stays locked then.
# CALCULATES means that the library starts no threads: only its files *ThreadsTest.cpp have anything
# to show to the thread sanitizer. With QT the tests run inside a Qt application without a display.
# APART is that of house_library.
function(house_tests name)
    cmake_parse_arguments(ARG "APART;CALCULATES;QT" "SHARDS;QUIET" "USES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${name}/*.cpp)
    if(ARG_CALCULATES AND VOXARI_SANITIZE STREQUAL thread)
        list(FILTER sources INCLUDE REGEX ThreadsTest)
        unset(ARG_SHARDS)
    endif()
    if(NOT sources OR NOT TARGET ${name})
        return()
    endif()
    add_executable(test_${name} ${sources} ${PROJECT_SOURCE_DIR}/tests/support/turkish.cpp)
    target_link_libraries(test_${name} PRIVATE ${name} ${ARG_USES} GTest::gtest GTest::gtest_main)
    target_include_directories(test_${name} PRIVATE
        ${PROJECT_SOURCE_DIR}/tests ${PROJECT_BINARY_DIR}/tests)
    if(ARG_QT)
        target_sources(test_${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests/support/qtMain.cpp)
        target_link_libraries(test_${name} PRIVATE Qt6::Gui Qt6::Test)
    endif()
    if(NOT ARG_APART)
        house_unite(test_${name})
    endif()
    house_shards(${name} "${ARG_SHARDS}" "${ARG_QUIET}")
endfunction()

function(house_shards name shards quiet)
    if(quiet)
        gtest_discover_tests(test_${name} TEST_FILTER ${quiet} TEST_PREFIX ${name}.
            DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES RUN_SERIAL ON)
        set(others --gtest_filter=-${quiet})
    endif()
    if(NOT shards)
        add_test(NAME ${name} COMMAND test_${name} ${others})
        return()
    endif()
    math(EXPR last "${shards} - 1")
    foreach(shard RANGE ${last})
        add_test(NAME ${name}_${shard} COMMAND test_${name} ${others})
        set_tests_properties(${name}_${shard} PROPERTIES
            ENVIRONMENT "GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard}")
    endforeach()
endfunction()
