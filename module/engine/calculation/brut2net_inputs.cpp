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
#define PLAIN(type, name)
constexpr int ColumnsOfMonth[] = {
    29, 55, 56, 57, 123, 125, 144, 148, 170, 174, 198, 201,
#include "module/engine/calculation/brut2net_mas_fields.inc"
};
constexpr int ColumnsOfLine[] = {
    49, 51, 52, 59, 60, 61, 139,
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
    for (int place = 0; const int position : PositionsOf(columns)) places[size_t(position)] = place++;
    return places;
}

struct Row {
    const TDataSet& query;
    const std::array<int, AllColumns>& places;

    Row(const TDataSet& row, InputColumns columns) : query(row), places(Places(columns)) {}
    static const std::array<int, AllColumns>& Places(InputColumns columns) {
        static const std::array all{PlacesOf(InputColumns::All), PlacesOf(InputColumns::OfMonth),
                                    PlacesOf(InputColumns::OfLine)};
        return all[size_t(columns)];
    }

    const TField& Field(int column) const { return *query.Field(places[size_t(column)]); }
    double Amount(int column) const { return Field(column).AsFloat(); }
    int Count(int column) const { return int(Field(column).AsInteger()); }
    QString Text(int column) const { return Field(column).AsString(); }
    bool Flag(int column) const { return Text(column) == u"E"; }
    char Letter(int column, char empty) const {
        const QString text = Text(column);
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
    const int year = row.Count(56);
    const int month = row.Count(57);
    // The fields are named alone in the table.
    struct Reader : Brut2NetMasR {
        void Read(const Row& row) {
#include "module/engine/calculation/brut2net_mas_fields.inc"
        }
    } reader;
    static_cast<Brut2NetMasR&>(reader) = std::move(mas);
    reader.Read(row);
    mas = std::move(static_cast<Brut2NetMasR&>(reader));

    mas.ind_dilek = row.Flag(29) || year < 2004;
    mas.GS = GetDailyHours(mas.GS, companyDailyHours);
    mas.YabanciOzel = row.Amount(55) == -1 && mas.ssk_durum == 'Y' && year == 2003 && month == 8;
    if (!GetSetting_AYCALGUN() || (netToGross && mas.ucret_nevi != 'A')) mas.CalismaGunu = 30;
    // A remission from which the employee is excluded doesn't apply to him.
    mas.K6111GM10_TERKIN = row.Flag(144) && !row.Flag(148);
    mas.K4447GM19_TERKIN = row.Flag(170) && !row.Flag(174);
    mas.K4447M30_TERKIN = row.Flag(198) && !row.Flag(201);
    mas.YERINDE_ARGE = row.Count(123) == 1;
    mas.TERORLE_MUCADELE = row.Count(125) == 1;
}

void FillBrut2NetTraR(const TDataSet& data, InputColumns columns, Brut2NetTraR& line) {
    const Row row(data, columns);
    line = {};
    line.tip = row.Count(1);
    if (line.tip == 4) {
        line.sira_no = row.Count(2);
        line.tutar = row.Amount(4);
        line.kykm_adi = row.Text(19).left(20);
        line.Etutar = row.Amount(151);
        return;
    }
    struct Reader : Brut2NetTraR {
        void Read(const Row& row) {
#include "module/engine/calculation/brut2net_tra_fields.inc"
        }
    } reader;
    reader.Read(row);
    line = std::move(static_cast<Brut2NetTraR&>(reader));

    line.carpan1 = row.Amount(row.Letter(49, 'I') == 'I' ? 51 : 52);
    line.MuafOran = row.Amount(line.tip == 3 ? 61 : 59);
    line.Sbrut = line.tip != 1 && row.Flag(60);
    line.NetSarkanBrutu = row.Count(139) == 1;
}
