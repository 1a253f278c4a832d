# A floor is one library made of all sources below its folder, without those in tests/ and bench/.
# Each folder's tests/ becomes one test program, each file in bench/ one benchmark.
#
#   add_floor(framework USES platform)

# Where moc works for a target. It is not run by itself for a file that is new to the target, so each
# configuration, which is what a new file causes, makes it look again.
function(set_moc_folder TARGET)
  set(FOLDER ${CMAKE_BINARY_DIR}/moc/${TARGET})
  set_target_properties(${TARGET} PROPERTIES AUTOGEN_BUILD_DIR ${FOLDER})
  file(REMOVE ${FOLDER}/timestamp)
endfunction()

function(add_floor NAME)
  cmake_parse_arguments(ARG "" "" "USES;LINKS" ${ARGN})
  # Sources only: moc finds the header beside each, and a header still without its source breaks nothing.
  file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  list(FILTER FILES EXCLUDE REGEX "/(tests|bench|tools)/")
  add_library(${NAME} SHARED ${FILES})
  set_moc_folder(${NAME})
  target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${NAME} PUBLIC ${ARG_USES} PRIVATE ${ARG_LINKS})

  # texts/NUMBER.txt: what people read, by the number of the module that owns it.
  file(GLOB_RECURSE TEXTS CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*/texts/*.txt)
  if(TEXTS)
    foreach(FILE ${TEXTS})
      get_filename_component(FILE_NAME ${FILE} NAME)
      set_source_files_properties(${FILE} PROPERTIES QT_RESOURCE_ALIAS ${FILE_NAME})
    endforeach()
    qt_add_resources(${NAME} ${NAME}_texts PREFIX /texts FILES ${TEXTS})
  endif()
  add_floor_tests(${NAME})
endfunction()

function(add_floor_tests NAME)
  file(GLOB_RECURSE TESTS CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*/tests/*.cpp)
  set(FOLDERS "")
  foreach(FILE ${TESTS})
    string(REGEX REPLACE "/tests/.*" "" FOLDER ${FILE})
    list(APPEND FOLDERS ${FOLDER})
  endforeach()
  list(REMOVE_DUPLICATES FOLDERS)
  foreach(FOLDER ${FOLDERS})
    file(RELATIVE_PATH PATH ${CMAKE_SOURCE_DIR} ${FOLDER})
    string(REPLACE "/" "_" PROGRAM ${PATH})
    file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${FOLDER}/tests/*.cpp ${FOLDER}/tests/*.h)
    add_executable(${PROGRAM}_tests ${FILES})
    set_moc_folder(${PROGRAM}_tests)
    target_link_libraries(${PROGRAM}_tests PRIVATE ${NAME} test_support)
    add_test(NAME ${PATH} COMMAND ${PROGRAM}_tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${PATH} PROPERTIES TIMEOUT 600 ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
  endforeach()

  file(GLOB_RECURSE BENCHES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*/bench/*.cpp)
  foreach(FILE ${BENCHES})
    get_filename_component(PROGRAM ${FILE} NAME_WE)
    add_executable(${PROGRAM} ${FILE})
    target_link_libraries(${PROGRAM} PRIVATE ${NAME} ${ARG_LINKS} test_support benchmark::benchmark)
  endforeach()
endfunction()
