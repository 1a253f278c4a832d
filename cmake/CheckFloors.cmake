# A floor may use those below it, never one above: fails on an include that points upwards.

set(ABOVE_platform "framework|module|host")
set(ABOVE_framework "module|host")
set(ABOVE_module "host")

foreach(FLOOR platform framework module)
  file(GLOB_RECURSE FILES ${ROOT}/${FLOOR}/*.h ${ROOT}/${FLOOR}/*.cpp)
  foreach(FILE ${FILES})
    file(STRINGS ${FILE} HITS REGEX "^#include \"(${ABOVE_${FLOOR}})/")
    if(HITS)
      message(SEND_ERROR "${FILE} looks upwards: ${HITS}")
    endif()
  endforeach()
endforeach()
