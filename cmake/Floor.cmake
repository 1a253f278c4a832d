# A floor is one library, built from all sources below its folder except those in tests/, bench/ and tools/.
# Each tests/ folder becomes one test program, and each file in a bench/ folder one benchmark.
#
#   add_floor(framework HEADERS usual_headers USES platform)

# Sets the folder for the files that moc writes for a target. Moc doesn't notice a new source file by itself, but a new
# file makes CMake configure again, so each configuration deletes the time stamp and moc runs again.
function(set_moc_folder TARGET)
  set(FOLDER ${CMAKE_BINARY_DIR}/moc/${TARGET})
  get_target_property(MOC Qt6::moc LOCATION)
  configure_file(${CMAKE_SOURCE_DIR}/cmake/moc_alone.sh ${CMAKE_BINARY_DIR}/moc_alone.sh @ONLY)
  set_target_properties(${TARGET} PROPERTIES AUTOGEN_BUILD_DIR ${FOLDER} AUTOMOC_EXECUTABLE ${CMAKE_BINARY_DIR}/moc_alone.sh)
  file(REMOVE ${FOLDER}/timestamp)
endfunction()

# Generates C++ from each form resource X.form: "X.form.h" with pointers to its components, and "X.form.inc" for the
# source file of its class. Both are included by their path from the root, like every header.
function(add_forms TARGET)
  foreach(FORM ${ARGN})
    file(RELATIVE_PATH PATH ${CMAKE_SOURCE_DIR} ${FORM})
    set(OUTPUT ${CMAKE_BINARY_DIR}/forms/${PATH})
    get_filename_component(FOLDER ${OUTPUT} DIRECTORY)
    file(MAKE_DIRECTORY ${FOLDER})
    add_custom_command(OUTPUT ${OUTPUT}.h ${OUTPUT}.inc
      COMMAND form_compiler ${FORM} ${PATH} ${OUTPUT}
      DEPENDS ${FORM} form_compiler
      COMMENT "Form ${PATH}")
    target_sources(${TARGET} PRIVATE ${OUTPUT}.h ${OUTPUT}.inc)
    list(APPEND HEADERS ${OUTPUT}.h)
    set_source_files_properties(${OUTPUT}.h ${OUTPUT}.inc PROPERTIES SKIP_AUTOGEN ON)
  endforeach()
  # For targets that include these headers without linking the target.
  add_custom_target(${TARGET}_forms DEPENDS ${HEADERS})
endfunction()

function(add_floor NAME)
  cmake_parse_arguments(ARG "" "HEADERS" "USES;LINKS" ${ARGN})
  # Only sources are listed. Moc finds the header beside each, and a header without a source doesn't break the build.
  file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  list(FILTER FILES EXCLUDE REGEX "/(tests|bench|tools)/")
  add_library(${NAME} SHARED ${FILES})
  set_moc_folder(${NAME})
  use_headers(${NAME} ${ARG_HEADERS})
  file(GLOB_RECURSE FORMS CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.form)
  list(FILTER FORMS EXCLUDE REGEX "/tests/")
  add_forms(${NAME} ${FORMS})
  target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/forms)
  target_link_libraries(${NAME} PUBLIC ${ARG_USES} PRIVATE ${ARG_LINKS})
  # A function that is declared but never defined fails when the library is linked, not when the program runs. This
  # can't be checked with the sanitizers, whose functions are only in the program.
  if(NOT SANITIZE)
    target_link_options(${NAME} PRIVATE -Wl,-z,defs)
  endif()

  # texts/NUMBER.txt contains the texts that users see. NUMBER is the module that owns them.
  file(GLOB_RECURSE TEXTS CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*/texts/*.txt)
  if(TEXTS)
    foreach(FILE ${TEXTS})
      get_filename_component(FILE_NAME ${FILE} NAME)
      set_source_files_properties(${FILE} PROPERTIES QT_RESOURCE_ALIAS ${FILE_NAME})
    endforeach()
    qt_add_resources(${NAME} ${NAME}_texts PREFIX /texts FILES ${TEXTS})
  endif()

  # NAME.design describes the layout of an official form. It is in the folder of the program that fills the form.
  file(GLOB_RECURSE DESIGNS CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.design)
  list(FILTER DESIGNS EXCLUDE REGEX "/tests/")
  if(DESIGNS)
    foreach(FILE ${DESIGNS})
      get_filename_component(FILE_NAME ${FILE} NAME)
      set_source_files_properties(${FILE} PROPERTIES QT_RESOURCE_ALIAS ${FILE_NAME})
    endforeach()
    qt_add_resources(${NAME} ${NAME}_designs PREFIX /designs FILES ${DESIGNS})
  endif()
  add_floor_tests(${NAME})
endfunction()

function(add_floor_tests NAME)
  file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  set(TESTS ${SOURCES})
  list(FILTER TESTS INCLUDE REGEX "/tests/")
  set(FOLDERS "")
  foreach(FILE ${TESTS})
    string(REGEX REPLACE "/tests/.*" "" FOLDER ${FILE})
    list(APPEND FOLDERS ${FOLDER})
  endforeach()
  list(REMOVE_DUPLICATES FOLDERS)
  set(SUPPORT test_support)
  if(NAME STREQUAL "platform")
    set(SUPPORT platform_test_support)
  endif()
  foreach(FOLDER ${FOLDERS})
    file(RELATIVE_PATH PATH ${CMAKE_SOURCE_DIR} ${FOLDER})
    string(REPLACE "/" "_" PROGRAM ${PATH})
    file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${FOLDER}/tests/*.cpp ${FOLDER}/tests/*.h)
    add_executable(${PROGRAM}_tests ${FILES})
    set_moc_folder(${PROGRAM}_tests)
    compile_as_test(${PROGRAM}_tests)
    file(GLOB FORMS CONFIGURE_DEPENDS ${FOLDER}/tests/*.form)
    add_forms(${PROGRAM}_tests ${FORMS})
    target_link_libraries(${PROGRAM}_tests PRIVATE ${NAME} ${ARG_LINKS} ${SUPPORT})
    # The tests of these folders open every window of the module, so they are split into shares that run in parallel.
    set(SHARES 1)
    if(PATH MATCHES "^module/(shell|office)$")
      set(SHARES 6)
    endif()
    foreach(SHARE RANGE 1 ${SHARES})
      set(TEST ${PATH})
      if(SHARES GREATER 1)
        string(APPEND TEST -${SHARE})
      endif()
      math(EXPR INDEX "${SHARE} - 1")
      add_test(NAME ${TEST} COMMAND ${PROGRAM}_tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${TEST} PROPERTIES
        ENVIRONMENT "QT_QPA_PLATFORM=offscreen;GTEST_TOTAL_SHARDS=${SHARES};GTEST_SHARD_INDEX=${INDEX}")
    endforeach()
  endforeach()

  set(BENCHES ${SOURCES})
  list(FILTER BENCHES INCLUDE REGEX "/bench/")
  foreach(FILE ${BENCHES})
    get_filename_component(PROGRAM ${FILE} NAME_WE)
    add_executable(${PROGRAM} ${FILE})
    use_headers(${PROGRAM} usual_headers)
    target_link_libraries(${PROGRAM} PRIVATE ${NAME} ${ARG_LINKS} $<$<STREQUAL:${NAME},module>:company_bench> bench_support)
  endforeach()
endfunction()
