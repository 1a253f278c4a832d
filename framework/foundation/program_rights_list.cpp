#include "framework/foundation/program_rights_list.h"

#include <algorithm>
#include <set>

#include "framework/foundation/catalogue.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/session_data.h"
#include "platform/data/dataset.h"

bool (*FormLinkHasLookup)(int module, int program) = nullptr;

namespace {

constexpr bool TWidgetRights::*Columns[] = {&TWidgetRights::Kayit, &TWidgetRights::Silme, &TWidgetRights::Duzeltme,
                                            &TWidgetRights::Operasyon};

QString KeyOf(const QString& module, const QString& program) { return module + u'#' + program; }

std::set<QString> ReadLoggedPrograms() {
    std::set<QString> keys;
    const auto row = SelectRows(u"SELECT DISTINCT MODUL_NO,PROGRAM_NO FROM ZELVARLOG_MAPPING"_s);
    for (; !row->Eof(); row->Next())
        keys.insert(KeyOf(row->FieldByName(u"MODUL_NO")->AsString(), row->FieldByName(u"PROGRAM_NO")->AsString()));
    return keys;
}

QString CatalogueText(const TDataSet& row, QStringView column) {
    return GetTextById(int(row.FieldByName(column)->AsInteger()), GetProductModuleNumber());
}

void TickAllRights(TWidgetRights& program, bool select) {
    for (const auto column : Columns) program.*column = select;
}

}  // namespace

void TModuleEngine::FillList(bool checkLogMapping, bool checkLinks) {
    const std::set<QString> logged = checkLogMapping ? ReadLoggedPrograms() : std::set<QString>();
    const auto module =
        SelectRows(u"SELECT MODUL_NO,MODUL_AD FROM "_s + CatalogueTable(u"MODUL"_s) + u" ORDER BY MODUL_NO"_s);
    for (; !module->Eof(); module->Next()) {
        const QString moduleNo = module->FieldByName(u"MODUL_NO")->AsString();
        const QString moduleName = CatalogueText(*module, u"MODUL_AD");
        const auto program = SelectRows(u"SELECT * FROM "_s + CatalogueTable(u"PROGRAM"_s) + u" WHERE MODUL_NO="_s +
                                        moduleNo + u" ORDER BY PROGRAM_NO"_s);
        for (; !program->Eof(); program->Next()) {
            const int programNo = int(program->FieldByName(u"PROGRAM_NO")->AsInteger());
            const QString key = KeyOf(moduleNo, QString::number(programNo));
            const bool linked = checkLinks && FormLinkHasLookup && FormLinkHasLookup(moduleNo.toInt(), programNo);
            if ((checkLogMapping && !logged.contains(key)) || (checkLinks && !linked)) continue;
            auto item = std::make_unique<TWidgetRights>();
            item->ModNo = moduleNo.toInt();
            item->ModName = moduleName;
            item->ProgNo = programNo;
            item->ProgName = names_[key] = CatalogueText(*program, u"PROGRAM_AD");
            list_.push_back(std::move(item));
        }
    }
}

bool TModuleEngine::CheckControl() const {
    return std::ranges::any_of(list_, [](const auto& program) {
        return std::ranges::any_of(Columns, [&](const auto column) { return (*program).*column; });
    });
}

void TModuleEngine::SelectAll(bool select) {
    for (const auto& program : list_) TickAllRights(*program, select);
}

void TModuleEngine::SelectRow(bool select, int index) {
    if (index < 0 || size_t(index) >= list_.size()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    TickAllRights(*list_[size_t(index)], select);
}

void TModuleEngine::SelectCol(bool select, const QString& property) {
    static constexpr QStringView names[] = {u"Kayit", u"Silme", u"Duzeltme", u"Operasyon"};
    for (size_t i = 0; i < std::size(names); ++i)
        if (property == names[i])
            for (const auto& program : list_) (*program).*Columns[i] = select;
}

#include "moc_program_rights_list.cpp"
