# Fails when a folder includes a header of a folder that comes later in these lists. A new folder must be added to them.
# Tests and benchmarks may use all folders of their own floor.

set(ORDER_platform runtime services libraries components controls data data_controls grids printing charts workbook script
    script_editor web)
set(ORDER_framework foundation database data services controls grids product_lines forms messaging reports visuals
    vouchers script)
set(ORDER_module common engine shell selection wagecodes records entry period payslips banks sgk_online sgk_forms tax
    termination inputs utilities accounting pension office)

set(FOLDERS "")
foreach(FLOOR platform framework module)
  list(TRANSFORM ORDER_${FLOOR} PREPEND ${FLOOR}/)
  list(APPEND FOLDERS ${ORDER_${FLOOR}})
endforeach()

file(GLOB_RECURSE FILES RELATIVE ${ROOT} ${ROOT}/platform/* ${ROOT}/framework/* ${ROOT}/module/*)
list(FILTER FILES INCLUDE REGEX "\\.(h|cpp)$")
foreach(FILE ${FILES})
  string(REGEX MATCH "^([a-z]+)/[a-z_]+" FOLDER ${FILE})
  if(FILE MATCHES "^([a-z]+)/.*/(tests|bench)/")
    list(GET ORDER_${CMAKE_MATCH_1} -1 FOLDER)
  endif()
  list(FIND FOLDERS ${FOLDER} PLACE)
  if(PLACE LESS 0)
    message(SEND_ERROR "${FOLDER} has no place in the order of the folders")
  endif()
  file(STRINGS ${ROOT}/${FILE} INCLUDES REGEX "^#include \"(platform|framework|module|host)/")
  foreach(INCLUDE ${INCLUDES})
    string(REGEX MATCH "[a-z]+/[a-z_]+" USED ${INCLUDE})
    list(FIND FOLDERS ${USED} USED_PLACE)
    if(USED_PLACE LESS 0 OR USED_PLACE GREATER PLACE)
      message(SEND_ERROR "${FILE} looks upwards: ${INCLUDE}")
    endif()
  endforeach()
endforeach()
