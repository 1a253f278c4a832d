#include "framework/foundation/catalogue.h"

#include <QHash>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zdi_programs.h"
#include "platform/data/dataset.h"

namespace {

constexpr int CommonTextModule = 255;

// Cached names are kept by product line, because a process may work for several product lines in turn.
QString ProductLineKey() { return QString::number(Session().ZelvarPrg()) + u';'; }

QString ModuleCondition(int module) { return u" WHERE MODUL_NO="_s + QString::number(module); }

QString NameOfDynamicProgram(int program) {
    const TZDIPrgObj* programs = Session().ZDIVarMi() ? Session().ZDIProgramObj() : nullptr;
    for (int i = 0; programs && i < programs->Count(); ++i)
        if (programs->Items(i).ProgNo == program) return programs->Items(i).Baslik;
    return {};
}

QString NameOfProgram(int module, int program, int textNo) {
    if (module == Session().GetZDIPaketNo()) return NameOfDynamicProgram(program);
    QString name;
    bool handled = false;
    Session().OnProgName(textNo, name, handled);
    return handled ? name : GetTextById(textNo, GetProductModuleNumber());
}

QString ReadCaption(const QString& key, const QString& select, const QString& textColumn) {
    static thread_local QHash<QString, QString> captions;
    const QString known = captions.value(key);
    if (!known.isEmpty()) return known;
    const auto row = SelectRows(select);
    if (row->IsEmpty()) return {};
    return captions[key] = GetTextById(int(row->FieldByName(textColumn)->AsInteger()), GetProductModuleNumber());
}

}  // namespace

int GetProductModuleNumber() {
    switch (Session().ZelvarPrg()) {
        case npDemirbas: return 204;
        case npMirvalen: return 304;
        default: return 0;
    }
}

QString CatalogueTable(const QString& table) {
    switch (Session().ZelvarPrg()) {
        case npDemirbas: return u'D' + table;
        case npMirvalen: return u'P' + table;
        case npIsletme: return u'I' + table;
        case npZDI: return u"ZDI"_s + table;
        default: return table;
    }
}

bool TModulEngine::FindIt(int module) {
    found_ = nullptr;
    const QString key = ProductLineKey() + QString::number(module);
    if (!modules_.FindRecord(key)) {
        const auto row = SelectRows(u"SELECT * FROM "_s + CatalogueTable(u"MODUL"_s) + ModuleCondition(module));
        if (row->IsEmpty()) return false;
        modules_.AddRecord(
            key, {int(row->FieldByName(u"MODUL_NO")->AsInteger()), int(row->FieldByName(u"MODUL_AD")->AsInteger())});
        modules_.FindRecord(key);
    }
    found_ = &modules_.CurrentRecord();
    return true;
}

bool TProgramEngine::FindIt(int module, int program) {
    found_ = nullptr;
    const QString key =
        ProductLineKey() + PadLeft(QString::number(module), 3, u'0') + PadLeft(QString::number(program), 5, u'0');
    if (!programs_.FindRecord(key)) {
        const int package = Session().GetZDIPaketNo();
        // The general line's table also has programs of other product lines, which don't count here.
        if (Session().ZelvarPrg() == npProf && module >= 100 && module != 1000 && module != package) return false;
        const auto row = SelectRows(u"SELECT * FROM "_s + CatalogueTable(u"PROGRAM"_s) + ModuleCondition(module) +
                                    u" AND PROGRAM_NO="_s + QString::number(program));
        if (row->IsEmpty()) return false;
        const int textNo = int(row->FieldByName(u"PROGRAM_AD")->AsInteger());
        programs_.AddRecord(key, {program, NameOfProgram(module, program, textNo).left(255), {module}});
        programs_.FindRecord(key);
    }
    found_ = &programs_.CurrentRecord();
    return true;
}

TModulProgManager& TModulProgManager::Instance() {
    static thread_local TModulProgManager manager;
    return manager;
}

int TModulProgManager::ModulFindIt(int module) { return modules_.FindIt(module) ? modules_.ModulMas()->ModulAd : -1; }

QString TModulProgManager::ProgFindIt(int module, int program) {
    return programs_.FindIt(module, program) ? programs_.ProgramMas()->ProgramSt : QString();
}

QString TModulProgManager::GetModulNameStr(int module) {
    const int textNo = ModulFindIt(module);
    return textNo < 0 ? QString() : GetTextById(textNo, GetProductModuleNumber());
}

QString TModulProgManager::GetModulPrgramNameStr(int module, int program) {
    const auto line = [](int textNo, const QString& name, int number) {
        return GetTextById(textNo, CommonTextModule) + u": "_s + name + u" ("_s + QString::number(number) + u')';
    };
    return line(537, GetModulNameStr(module), module) + u"\r\n"_s + line(557, ProgFindIt(module, program), program);
}

QString GetModulCaption(int module) {
    return ReadCaption(ProductLineKey() + QString::number(module) + u";-1"_s,
                       u"SELECT * FROM "_s + CatalogueTable(u"MODUL"_s) + ModuleCondition(module), u"MODUL_AD"_s);
}

QString GetProgramCaption(int module, int program) {
    return ReadCaption(ProductLineKey() + QString::number(module) + u';' + QString::number(program),
                       u"SELECT * FROM "_s + CatalogueTable(u"PROGRAM"_s) + ModuleCondition(module) +
                           u" AND PROGRAM_NO="_s + QString::number(program),
                       u"PROGRAM_AD"_s);
}
