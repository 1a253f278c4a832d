# Precompiles the headers that nearly every file includes. A build then takes a third of the time.
#
# CMake's own precompiled headers contain the path of the work tree, so another work tree couldn't use the compiler
# cache. Those that are built here from system headers alone are identical in every tree. For those that also contain
# OUR headers, the cache compares the headers and the options with which they were compiled (NAME.pch.sum).

# The compiler rejects a precompiled header once one of its headers has changed. The headers of an updated package keep
# their old dates, so the build compares the versions of the packages instead.
execute_process(COMMAND dpkg-query --show *-dev OUTPUT_VARIABLE PACKAGES ERROR_QUIET)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/packages.txt CONTENT "${PACKAGES}")

function(compile_ahead NAME)
  if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
    return()
  endif()
  cmake_parse_arguments(ARG "" "" "OPTIONS;HEADERS;OUR" ${ARGN})
  string(TOUPPER "${CMAKE_BUILD_TYPE}" TYPE)
  separate_arguments(FLAGS NATIVE_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${TYPE}}")
  get_directory_property(OPTIONS COMPILE_OPTIONS)
  get_directory_property(DEFINITIONS COMPILE_DEFINITIONS)
  list(TRANSFORM DEFINITIONS PREPEND -D)
  set(FOLDERS ${Qt6Widgets_INCLUDE_DIRS} ${Qt6Test_INCLUDE_DIRS})
  list(TRANSFORM FOLDERS PREPEND -isystem)
  list(APPEND ARG_HEADERS ${ARG_OUR})
  list(TRANSFORM ARG_HEADERS PREPEND --include=)
  if(ARG_OUR)
    list(APPEND FOLDERS -I${CMAKE_SOURCE_DIR})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${NAME}.pch.sum CONTENT "${FLAGS} ${OPTIONS} ${ARG_OPTIONS} ${ARG_HEADERS}")
  endif()
  find_file(FIRST QtGlobal PATHS ${Qt6Core_INCLUDE_DIRS} NO_DEFAULT_PATH REQUIRED)
  set(QT_MODE $<$<NOT:$<CONFIG:Debug>>:-DQT_NO_DEBUG>)
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${NAME}.pch
    COMMAND ${CMAKE_CXX_COMPILER} ${FLAGS} ${OPTIONS} ${ARG_OPTIONS} ${DEFINITIONS} ${QT_MODE} ${FOLDERS} ${ARG_HEADERS}
            -std=c++20 -fPIC -w -fpch-instantiate-templates -Xclang -fno-pch-timestamp
            -MD -MF ${CMAKE_BINARY_DIR}/${NAME}.pch.d -x c++-header ${FIRST} -o ${CMAKE_BINARY_DIR}/${NAME}.pch
    WORKING_DIRECTORY /  # the compiler writes this path into the result
    DEPENDS ${CMAKE_BINARY_DIR}/packages.txt
    DEPFILE ${CMAKE_BINARY_DIR}/${NAME}.pch.d
    COMMENT "Headers ${NAME}" COMMAND_EXPAND_LISTS VERBATIM)
  add_custom_target(${NAME} DEPENDS ${CMAKE_BINARY_DIR}/${NAME}.pch)
endfunction()

function(use_headers TARGET NAME)
  if(TARGET ${NAME})
    add_dependencies(${TARGET} ${NAME})
    target_compile_options(${TARGET} PRIVATE -fPIC "SHELL:-include-pch \"${CMAKE_BINARY_DIR}/${NAME}.pch\"")
  endif()
endfunction()

# Tests spend most of their time in the libraries, so optimising the tests would take longer than it saves.
function(compile_as_test TARGET)
  target_compile_options(${TARGET} PRIVATE -O0 -g0)
  if("${TARGET}" MATCHES "^module_")
    use_headers(${TARGET} module_test_headers)
  else()
    use_headers(${TARGET} test_headers)
  endif()
endfunction()

set(USUAL algorithm array atomic chrono cmath functional map memory mutex optional set span thread unordered_map variant
    vector QCoreApplication QDateTime QDir QFile QHash QList QObject QPointer QRegularExpression QScopeGuard
    QScopedValueRollback QString QStringList)
set(WIDGETS QApplication QKeyEvent QLineEdit QMenu QPainter QWidget)

compile_ahead(usual_headers HEADERS ${USUAL})
compile_ahead(widget_headers HEADERS ${USUAL} ${WIDGETS})
compile_ahead(test_headers OPTIONS -O0 -g0 -DGTEST_HAS_PTHREAD=1
  HEADERS ${USUAL} ${WIDGETS} QTemporaryDir gmock/gmock.h gtest/gtest.h)

# After a change to one of these headers the whole module is compiled again, so list only headers that most files need.
set(BELOW_MODULE framework/data/sql.h framework/data/conn_transactions.h framework/foundation/basis_class.h
    framework/foundation/thread_session.h framework/foundation/messages.h framework/forms/basis_zel_form.h
    framework/controls/zel_edit.h platform/components/form_binding.h platform/controls/standard.h)
compile_ahead(module_headers HEADERS ${USUAL} OUR ${BELOW_MODULE})
compile_ahead(module_test_headers OPTIONS -O0 -g0 -DGTEST_HAS_PTHREAD=1
  HEADERS ${USUAL} QTemporaryDir gmock/gmock.h gtest/gtest.h OUR ${BELOW_MODULE})
