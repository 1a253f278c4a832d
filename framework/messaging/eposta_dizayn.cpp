/*
 * Settles which stored mail design a module's document gets. A contact's XML settings may supply
 * an entry, and GetEPostaDizaynNo then either looks up the design it names or opens the form,
 * where the user enters a name. Both ways use the same query, so the form accepts a name under the
 * same module and branch conditions as the settings. A design number of -1 means that there is
 * none.
 */
#include "framework/messaging/eposta_dizayn.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/standard.h"
#include "platform/services/xml.h"

#include "framework/messaging/eposta_dizayn.form.inc"

namespace {

constexpr int DesignTexts = 29;
constexpr int NotFoundText = 209;

// Only the general product line has branches.
Raw OfModule(int module) {
    // Rows with SUBE_KODU -1 belong to all branches, so they are accepted besides those that
    // WhereXValue() lets through.
    const bool hasBranches = Session().ZelvarPrg() == TZelvarProgram(0);
    return {Sql(u"DIZAYNTIPI = %1%2", module,
                Raw(hasBranches ? Sql(u" AND (%1 OR SUBE_KODU=-1)", Raw(Session().WhereXValue())) : QString()))};
}

bool FindEPostaDizayn(TXQuery& query, int module, const QString& name) {
    // Callers read the result by position: field 0 is DIZAYNNO, field 1 is DZNACIK. Keep this
    // order when adding columns.
    return query.RecSQL(
        Sql(u"SELECT DIZAYNNO, DZNACIK FROM EPOSTADIZAYNSABIT WHERE %1 AND DZNADI = %2", OfModule(module), name));
}

}  // namespace

std::optional<EPostaDizaynModul> FindEPostaDizaynModul(TDisIslemTipi type, const QString& settings) {
    try {
        for (const XmlElement& entry : XmlDocument::Parse(settings).Root().Find(u"MODULBILGILERI").Children(u"MODUL")) {
            const auto text = [&entry](QStringView name) { return entry.Find(name).Text().trimmed(); };
            // The first entry with a matching TIP decides. It is returned even if its EPOSTADIZAYN
            // isn't "E", so callers must look at that flag, too, and not only at whether there is
            // an entry.
            if (text(u"TIP") == DisIslemTipiKod(type))
                return EPostaDizaynModul{text(u"EPOSTADIZAYN") == u"E", text(u"DZNKOD"), text(u"SORULSUN") == u"E",
                                         text(u"EKOLARAKGONDERILSIN") == u"E"};
        }
    } catch (const EXmlError&) {
        // A contact whose settings can't be read gets the standard mail.
    }
    return std::nullopt;
}

int GetEPostaDizaynNo(int module, const std::optional<EPostaDizaynModul>& entry, const QString& proposal) {
    // An entry without SORULSUN is binding: if its design doesn't exist, the user gets a message
    // and the result is -1, but the form doesn't open.
    if (entry && !entry->SORULSUN) {
        TXQuery design(nullptr);
        if (FindEPostaDizayn(design, module, entry->DZNKOD)) return int(design.Field(0)->AsInteger());
        ShowMessageBox(GetTextById(NotFoundText, DesignTexts) + u"\r\n"_s + entry->DZNKOD, ErrorMessage);
        return -1;
    }
    const std::unique_ptr<TfrmEPostaForm> form(CreateComponent<TfrmEPostaForm>(nullptr));
    form->ProposeDesign(module, entry ? entry->DZNKOD : proposal);
    // DizaynNo counts only after mrOk, because the form also fills it while the user is still
    // choosing; a cancelled form may hold a valid number.
    return form->ShowModal() == mrOk ? form->DizaynNo : -1;
}

QString FindOrCreateEPostaDizayn(int module, const QString& name, const QString& description) {
    // An existing design wins whatever it is called, so the returned name can differ from `name`.
    if (const auto first =
            ReadText(Sql(u"SELECT DZNADI FROM EPOSTADIZAYNSABIT WHERE %1 ORDER BY DIZAYNNO", OfModule(module))))
        return *first;
    // The number follows the highest of all modules, not just this one: after 41 comes 42.
    // SUBE_KODU -1 lets OfModule() find the new row from every branch.
    ExecuteSql(
        Sql(u"INSERT INTO EPOSTADIZAYNSABIT (DIZAYNNO, DZNADI, DZNACIK, DIZAYNTIPI, SUBE_KODU) VALUES (%1,%2,%3,%4,-1)",
            int(ReadNumber(u"SELECT MAX(DIZAYNNO) FROM EPOSTADIZAYNSABIT"_s)) + 1, name, description, module));
    return name;
}

void TfrmEPostaForm::ProposeDesign(int module, const QString& name) {
    // The module must be set before FindAndShowDizayn(), which queries by it.
    FModulId = module;
    edTip->SetText(QString::number(module));
    rbDizayn->LURestriction = OfModule(module).text;
    neIsim->SetText(name);
    FindAndShowDizayn();
}

void TfrmEPostaForm::FindAndShowDizayn() {
    TXQuery design(nullptr);
    const bool found = FindEPostaDizayn(design, FModulId, neIsim->Text());
    // An unknown name resets the number, so that of an earlier name can't be accepted by mistake.
    DizaynNo = found ? int(design.Field(0)->AsInteger()) : -1;
    neAciklama->SetText(found ? design.Field(1)->AsString() : QString());
}

void TfrmEPostaForm::neIsimExit(TObject*) { FindAndShowDizayn(); }

void TfrmEPostaForm::btnTamamClick(TObject*) {
    // Looked up again, so that the result fits the current text even if neIsimExit hasn't run for
    // it. On failure ModalResult stays unset and the user can correct the name.
    FindAndShowDizayn();
    if (DizaynNo != -1) {
        ModalResult = mrOk;
        return;
    }
    ShowMessageBox(GetTextById(NotFoundText, DesignTexts) + u' ' + neIsim->Text(), InformationMessage);
    neIsim->SetFocus();
}

#include "moc_eposta_dizayn.cpp"
