#!/usr/bin/env bash
# Runs an SQL statement on a company's database file; it also finds the tables of ZELVAR.db in the same folder:
#   scripts/sql.sh ~/.local/share/Zelvar/FIRMAM.db "SELECT * FROM PRGOZELPRM"
# It uses the program's own database driver. Other tools can't compare Turkish texts as the file's indexes do.
set -euo pipefail
[ $# -eq 2 ] || { echo 'Usage: scripts/sql.sh FILE "STATEMENT"' >&2; exit 2; }
file=$(realpath "$1") statement=$2
for database in "$file" "$(dirname "$file")/ZELVAR.db"; do  # the driver would create a missing file
  [ -s "$database" ] || { echo "There is no database $database" >&2; exit 1; }
done

cd "$(dirname "$0")/.."
scripts/install_packages.sh >&2
cmake --preset release > /dev/null
cmake --build --preset release --target framework -- --quiet >&2
g++ -std=c++20 -fPIC -I. $(pkg-config --cflags Qt6Core) -x c++ - -o build/release/sql \
  -Lbuild/release/bin -Wl,-rpath,"$PWD/build/release/bin" -Wl,--no-as-needed -lframework -lplatform \
  $(pkg-config --libs Qt6Core) <<'END'
#include <cstdio>

#include "platform/data/driver.h"

int main(int, char** arguments) {
    try {
        const auto driver = SqlDrivers::Open({{{u"Provider"_s, u"Embedded"_s},
                                               {u"Definition"_s, u"company"_s},
                                               {u"Data Source"_s, QString::fromLocal8Bit(arguments[1])},
                                               {u"User ID"_s, u"sql.sh"_s}}});
        const auto rows = driver->Execute(QString::fromLocal8Bit(arguments[2]));
        if (!rows) std::printf("Rows changed: %lld\n", driver->RowsAffected());
        while (rows && rows->Next())
            for (int i = 0, last = int(rows->Columns().size()) - 1; i <= last; ++i)
                std::printf("%s%c", qPrintable(rows->Value(i).ToText()), i == last ? '\n' : '\t');
    } catch (const Exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
END
exec build/release/sql "$file" "$statement"
