// Writes the cells of an XLS file to standard output, for ReadXls. The library that reads the file trusts its content,
// so a damaged file can crash the process. In this separate process, a crash doesn't end the desktop with all its
// unsaved input.
//
// Each entry ends with a zero byte. "S name" begins a sheet; "N row column number", "T row column text" and "D row
// column date" are its cells. For a file with a password there is only "P".

#include <freexl.h>

#include <cstdio>
#include <cstdlib>

#ifdef _WIN32
#include <fcntl.h>
#include <io.h>
#else
#include <sys/resource.h>
#endif

namespace {

void Check(int result) {
    if (result != FREEXL_OK) std::exit(EXIT_FAILURE);
}

void Write(unsigned row, unsigned column, const FreeXL_CellValue& cell) {
    switch (cell.type) {
        case FREEXL_CELL_INT: std::printf("N %u %u %d%c", row, column, cell.value.int_value, 0); break;
        case FREEXL_CELL_DOUBLE: std::printf("N %u %u %.17g%c", row, column, cell.value.double_value, 0); break;
        case FREEXL_CELL_TEXT:
        case FREEXL_CELL_SST_TEXT: std::printf("T %u %u %s%c", row, column, cell.value.text_value, 0); break;
        case FREEXL_CELL_DATE:
        case FREEXL_CELL_DATETIME:
        case FREEXL_CELL_TIME: std::printf("D %u %u %s%c", row, column, cell.value.text_value, 0); break;
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) return EXIT_FAILURE;
#ifdef _WIN32
    _setmode(_fileno(stdout), _O_BINARY);
#else
    constexpr rlimit memory{1 << 30, 1 << 30};
    setrlimit(RLIMIT_AS, &memory);
#endif
    const void* file = nullptr;
    Check(freexl_open(arguments[1], &file));
    unsigned protection = 0, sheets = 0;
    Check(freexl_get_info(file, FREEXL_BIFF_PASSWORD, &protection));
    if (protection == FREEXL_BIFF_OBFUSCATED) {
        std::printf("P%c", 0);
        return EXIT_SUCCESS;
    }
    Check(freexl_get_info(file, FREEXL_BIFF_SHEET_COUNT, &sheets));
    for (unsigned short index = 0; index < sheets; ++index) {
        const char* name = nullptr;
        unsigned rows = 0;
        unsigned short columns = 0;
        Check(freexl_get_worksheet_name(file, index, &name));
        Check(freexl_select_active_worksheet(file, index));
        Check(freexl_worksheet_dimensions(file, &rows, &columns));
        std::printf("S %s%c", name, 0);
        for (unsigned row = 0; row < rows; ++row) {
            for (unsigned short column = 0; column < columns; ++column) {
                FreeXL_CellValue cell;
                Check(freexl_get_cell_value(file, row, column, &cell));
                Write(row, column, cell);
            }
        }
    }
    return EXIT_SUCCESS;
}
