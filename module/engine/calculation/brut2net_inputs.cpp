#include "module/engine/calculation/brut2net_inputs.h"

#include "module/common/payroll_settings.h"
#include "module/common/daily_hours.h"
#include "platform/data/dataset.h"

namespace {

struct Row {
    const TDataSet& query;

    double Amount(int column) const { return query.Field(column)->AsFloat(); }
    int Count(int column) const { return int(query.Field(column)->AsInteger()); }
    QString Text(int column) const { return query.Field(column)->AsString(); }
    bool Flag(int column) const { return Text(column) == u"E"; }
    char Letter(int column, char empty) const {
        const QString text = Text(column);
        return text.isEmpty() ? empty : text.front().toLatin1();
    }
};

}  // namespace

#define AMOUNT(name, column) name = row.Amount(column);
#define FLAG(name, column) name = row.Flag(column);
#define LETTER(name, column, empty) name = row.Letter(column, empty);
#define COUNT(name, column) name = row.Count(column);
#define DATE(name, column) name = row.Amount(column);
#define TEXT(name, column, length) name = row.Text(column).left(length);
#define PLAIN(type, name)

void FillBrut2NetMasR(const TDataSet& lines, Brut2NetMasR& mas, bool netToGross, double companyDailyHours) {
    const Row row{lines};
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
    mas.K6111GM10_TERKIN = row.Flag(144) && row.Text(148) == u"H";
    mas.K4447GM19_TERKIN = row.Flag(170) && row.Text(174) == u"H";
    mas.K4447M30_TERKIN = row.Flag(198) && row.Text(201) == u"H";
    mas.YERINDE_ARGE = row.Count(123) == 1;
    mas.TERORLE_MUCADELE = row.Count(125) == 1;
}

void FillBrut2NetTraR(const TDataSet& lines, Brut2NetTraR& line) {
    const Row row{lines};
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
