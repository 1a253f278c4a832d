# Fails when values are put into an SQL statement by QString::arg instead of Sql() (framework/foundation/sql_text.h).
# arg also replaces a "%1" that is part of an earlier value, and doesn't quote texts.

set(WORDS "SELECT|Select|select|FROM|From|from|WHERE|Where|where|UPDATE [A-Z%]|Update [A-Z%]|INSERT INTO|AND|And")
file(GLOB_RECURSE FILES RELATIVE ${ROOT} ${ROOT}/framework/*.cpp ${ROOT}/module/*.cpp ${ROOT}/host/*.cpp)
list(FILTER FILES EXCLUDE REGEX "/(tests|bench)/")
foreach(FILE ${FILES})
  file(READ ${ROOT}/${FILE} TEXT)
  string(REGEX REPLACE "\"[ \n]+u?\"" "" TEXT "${TEXT}")
  foreach(IDIOM "\\.arg\\([^;]*(QuotedSQLStr|DateToSQL|DateToDBStr)\\("
                "u\"([^\"\n]*[ (])?(${WORDS})[^\"\n]*\"_s[ \n]*\\.arg\\(")
    if(TEXT MATCHES "${IDIOM}")
      message(SEND_ERROR "${FILE} fills a statement by arg(): ${CMAKE_MATCH_0}")
    endif()
  endforeach()
endforeach()
