/*
 * Turns rows of payroll data into the month and line records of the gross-to-net calculation. The
 * two .inc tables are each expanded twice: first into lists of the columns to select, then into
 * the assignments that fill the fields. PositionsOf gives the columns of a statement in ascending
 * order, and Row uses the reverse mapping to find a column in its result. A query must therefore
 * select exactly these columns in this order, and be read with the same InputColumns value. Fields
 * that need more than a plain copy are set after the table has been read.
 */
#include "module/engine/calculation/brut2net_inputs.h"

#include <algorithm>
#include <numeric>
#include <span>

#include "module/common/payroll_settings.h"
#include "module/common/daily_hours.h"
#include "platform/data/dataset.h"

namespace {

// What the readers take, beside the fields that they read by the tables.
#define AMOUNT(name, column) column,
#define CARRIED AMOUNT
#define FLAG(name, column) column,
#define LETTER(name, column, empty) column,
#define COUNT(name, column) column,
#define DATE(name, column) column,
#define TEXT(name, column, length) column,
// Such an entry names no column, so it adds nothing here and is also skipped when the fields are
// filled.
#define PLAIN(type, name)
// The columns written out are those that FillBrut2NetMasR reads by itself, outside the table. A
// further read of that kind needs its column here too, or the column has no place in the
// statement.
constexpr int ColumnsOfMonth[] = {
    At_IND_DILEK,
    At_KUL_NUMERIC_4,
    At_YIL,
    At_AY,
    At_KES_KUM_AY,
    At_I_YEDEK1,
    At_K6111_GM10_TERKIN,
    At_C_YEDEK1,
    At_K4447_GM19_TERKIN,
    At_K4447_GM19_TERKIN_HARIC,
    At_K4447_M30_TERKIN,
    At_K4447_M30_DAHIL,
#include "module/engine/calculation/brut2net_mas_fields.inc"
};
// The same rule holds for the columns that FillBrut2NetTraR reads outside its table.
constexpr int ColumnsOfLine[] = {
    At_ISCI_MEMUR, At_ISCI, At_MEMUR, At_FYEDEK1, At_CYEDEK2, At_FYEDEK2, At_IYEDEK1,
#include "module/engine/calculation/brut2net_tra_fields.inc"
};
#undef AMOUNT
#undef CARRIED
#undef FLAG
#undef LETTER
#undef COUNT
#undef DATE
#undef TEXT
#undef PLAIN

// A column may be named more than once but must be selected once: 5, 2, 5 becomes 2, 5.
std::vector<int> Sorted(std::span<const int> columns) {
    std::vector<int> positions(columns.begin(), columns.end());
    std::ranges::sort(positions);
    const auto repeated = std::ranges::unique(positions);
    positions.erase(repeated.begin(), repeated.end());
    return positions;
}

// Where each column stands in a statement that has only some.
std::array<int, AllColumns> PlacesOf(InputColumns columns) {
    std::array<int, AllColumns> places;
    places.fill(-1);
    // For the positions 2 and 5, places[2] becomes 0 and places[5] becomes 1; all others stay -1,
    // meaning not selected.
    for (int place = 0; const int position : PositionsOf(columns)) places[size_t(position)] = place++;
    return places;
}

// Holds only references, so the dataset must outlive it, and the values are those of the dataset's
// current record.
struct Row {
    const TDataSet& query;
    const std::array<int, AllColumns>& places;

    Row(const TDataSet& row, InputColumns columns) : query(row), places(Places(columns)) {}
    static const std::array<int, AllColumns>& Places(InputColumns columns) {
        // Indexed by the value of InputColumns, so the order must match the enum, here as in
        // PositionsOf. The tables are built once, at the first call.
        static const std::array all{PlacesOf(InputColumns::All), PlacesOf(InputColumns::OfMonth),
                                    PlacesOf(InputColumns::OfLine)};
        return all[size_t(columns)];
    }

    const TField& Field(int column) const { return *query.Field(places[size_t(column)]); }
    double Amount(int column) const { return Field(column).AsFloat(); }
    int Count(int column) const { return int(Field(column).AsInteger()); }
    QString Text(int column) const { return Field(column).AsString(); }
    // Only the exact text E counts as set.
    bool Flag(int column) const { return Text(column) == u"E"; }
    char Letter(int column, char empty) const {
        const QString text = Text(column);
        // A character outside Latin-1 gives 0, not the default for an empty text.
        return text.isEmpty() ? empty : text.front().toLatin1();
    }
};

}  // namespace

const std::vector<int>& PositionsOf(InputColumns columns) {
    static const std::array positions{[] {
                                          std::vector<int> all(AllColumns);
                                          std::iota(all.begin(), all.end(), 0);
                                          return all;
                                      }(),
                                      Sorted(ColumnsOfMonth), Sorted(ColumnsOfLine)};
    return positions[size_t(columns)];
}

// From here on, the same table entries expand to assignments. They use the bare field name and a
// variable called row, which is why they are included inside a member function with that
// parameter.
#define AMOUNT(name, column) name = row.Amount(column);
#define CARRIED AMOUNT
#define FLAG(name, column) name = row.Flag(column);
#define LETTER(name, column, empty) name = row.Letter(column, empty);
#define COUNT(name, column) name = row.Count(column);
#define DATE(name, column) name = row.Amount(column);
#define TEXT(name, column, length) name = row.Text(column).left(length);
#define PLAIN(type, name)

void FillBrut2NetMasR(const TDataSet& data, InputColumns columns, Brut2NetMasR& mas, bool netToGross,
                      double companyDailyHours) {
    const Row row(data, columns);
    const int year = row.Count(At_YIL);
    const int month = row.Count(At_AY);
    // The fields are named alone in the table.
    struct Reader : Brut2NetMasR {
        void Read(const Row& row) {
#include "module/engine/calculation/brut2net_mas_fields.inc"
        }
    } reader;
    // The caller's record is moved into the reader and back, so fields that the table doesn't set
    // keep the values they had before.
    static_cast<Brut2NetMasR&>(reader) = std::move(mas);
    reader.Read(row);
    mas = std::move(static_cast<Brut2NetMasR&>(reader));

    // Before 2004 this is set whatever the column says.
    mas.ind_dilek = row.Flag(At_IND_DILEK) || year < 2004;
    mas.GS = GetDailyHours(mas.GS, companyDailyHours);
    mas.YabanciOzel = row.Amount(At_KUL_NUMERIC_4) == -1 && mas.ssk_durum == 'Y' && year == 2003 && month == 8;
    // The month's own days survive only if the setting is on and, in a search from net to gross,
    // the wage is of kind A. A daily wage in such a search gets 30.
    if (!GetSetting_AYCALGUN() || (netToGross && mas.ucret_nevi != 'A')) mas.CalismaGunu = 30;
    // A remission from which the employee is excluded doesn't apply to him.
    mas.K6111GM10_TERKIN = row.Flag(At_K6111_GM10_TERKIN) && !row.Flag(At_C_YEDEK1);
    mas.K4447GM19_TERKIN = row.Flag(At_K4447_GM19_TERKIN) && !row.Flag(At_K4447_GM19_TERKIN_HARIC);
    mas.K4447M30_TERKIN = row.Flag(At_K4447_M30_TERKIN) && !row.Flag(At_K4447_M30_DAHIL);
    mas.YERINDE_ARGE = row.Count(At_KES_KUM_AY) == 1;
    mas.TERORLE_MUCADELE = row.Count(At_I_YEDEK1) == 1;
}

void FillBrut2NetTraR(const TDataSet& data, InputColumns columns, Brut2NetTraR& line) {
    const Row row(data, columns);
    // Unlike the month, a line keeps nothing of what the caller's record held.
    line = {};
    line.tip = row.Count(At_TIP);
    // A line of type 4 takes just these columns and returns before the table is read, so its other
    // fields keep their initial values.
    if (line.tip == 4) {
        line.sira_no = row.Count(At_SIRA_NO);
        line.tutar = row.Amount(At_TUTAR);
        line.kykm_adi = row.Text(At_KYKM_ADI).left(20);
        line.Etutar = row.Amount(At_ETUTAR);
        return;
    }
    struct Reader : Brut2NetTraR {
        void Read(const Row& row) {
#include "module/engine/calculation/brut2net_tra_fields.inc"
        }
    } reader;
    reader.Read(row);
    line = std::move(static_cast<Brut2NetTraR&>(reader));

    line.carpan1 = row.Amount(row.Letter(At_ISCI_MEMUR, 'I') == 'I' ? At_ISCI : At_MEMUR);
    line.MuafOran = row.Amount(line.tip == 3 ? At_FYEDEK2 : At_FYEDEK1);
    // Stays false for type 1, even when the column is set.
    line.Sbrut = line.tip != 1 && row.Flag(At_CYEDEK2);
    line.NetSarkanBrutu = row.Count(At_IYEDEK1) == 1;
}
