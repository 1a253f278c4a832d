/*
 * Holds a link as a module number, a program number and a list of control values, and turns it
 * into JSON and back. LinkExecute hands the numbers and the short JSON to the bridge that opens
 * the program, unless a handler takes over. The full JSON also carries the numbers and texts, so
 * Savetofile can write it and Deserilize can rebuild the link from it. The reader tolerates absent
 * or mistyped members, so isValid is the check for a usable result.
 */
#include "framework/controls/form_link.h"

#include <QFile>
#include <nlohmann/json.hpp>

#include "framework/foundation/catalogue.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "platform/runtime/exceptions.h"

namespace {

using Json = nlohmann::ordered_json;

// Returns the JSON as plain ASCII, so that every program of the suite can read it in any code page.
QString ToAsciiJson(const Json& json) {
    // The last argument of dump escapes everything outside ASCII. The slash is escaped too, which
    // JSON allows: 01/02 becomes 01\/02.
    return QString::fromStdString(json.dump(-1, ' ', true)).replace(u'/', u"\\/"_s);
}

QString TextOf(const Json& json, const char* key) {
    const auto value = json.find(key);
    return value != json.end() && value->is_string() ? QString::fromStdString(value->get<std::string>()) : QString();
}

// An absent number, or one written as a string, gives 0 and not the -1 of a new link. EmptyLink is
// then false, but isValid rejects the link because it needs at least 1.
int NumberOf(const Json& json, const char* key) {
    const auto value = json.find(key);
    return value != json.end() && value->is_number_integer() ? value->get<int>() : 0;
}

Json ControlsOf(const TZelFormLink& link) {
    Json controls = Json::array();
    for (int i = 0; i < link.Count(); ++i) {
        TZelFormLinkControl& control = *link.Item(i);
        // The blank is stored in the control itself, not just in the JSON. isInitialLink and
        // isValid trim the values, so they still treat it as empty.
        if (control.CtrlValue.isEmpty()) control.CtrlValue = u" "_s;
        controls.push_back({{"Value", control.CtrlValue.toStdString()},
                            {"Name", control.CtrlName.toStdString()},
                            {"PropName", control.CtrlPropName.toStdString()}});
    }
    return controls;
}

}  // namespace

void TZelFormLinkControl::Assign(TPersistent* source) {
    const auto* const other = dynamic_cast<const TZelFormLinkControl*>(source);
    if (!other) return TCollectionItem::Assign(source);
    RefCtrlName = other->RefCtrlName;
    CtrlName = other->CtrlName;
    CtrlValue = other->CtrlValue;
    Changed();
}

TZelFormLinkControl* TZelFormLink::AddControl(const QString& name, const QString& value, const QString& property) {
    TZelFormLinkControl* const control = Add();
    control->CtrlName = name;
    control->CtrlValue = value;
    control->CtrlPropName = property;
    return control;
}

void TZelFormLink::InitRaporHint(bool ADetail) {
    constexpr int clickToOpen = 5416, commonTexts = 255;
    if (!ADetail) {
        RaporHint = GetTextById(clickToOpen, commonTexts);
        return;
    }
    // Needs the numbers and the controls to be set already. Under the two captions, each value
    // gets its own line, such as "[ 1234 ]".
    RaporHint = GetModulCaption(ModulNo) + u"\r\n"_s + GetProgramCaption(ModulNo, ProgramNo) + u"\r\n"_s;
    for (int i = 0; i < Count(); ++i) RaporHint += u"[ "_s + Item(i)->CtrlValue + u" ]\r\n"_s;
}

bool TZelFormLink::isInitialLink() const {
    QString values;
    // One value that isn't blank is enough to make the link name a record, whichever control it
    // belongs to.
    for (int i = 0; i < Count(); ++i) values += Item(i)->CtrlValue;
    return EmptyLink() || values.trimmed().isEmpty();
}

bool TZelFormLink::isValid() const {
    if (EmptyLink()) return true;
    // Only the first control must have a value; later ones may be blank. A link without a target
    // has already passed as valid above.
    return ProgramNo >= 1 && ModulNo >= 1 && Count() > 0 && !Item(0)->CtrlValue.trimmed().isEmpty();
}

QString TZelFormLink::HashID() const {
    // The order of the controls counts, but the property names, the description and the hint
    // don't. Module 5, program 12 and SICILNO with value 7 give the text 5127SICILNO, of which the
    // checksum is taken.
    QString text = QString::number(ModulNo) + QString::number(ProgramNo);
    for (int i = 0; i < Count(); ++i) text += Item(i)->CtrlValue + Item(i)->CtrlName;
    return TextCrc32(text);
}

void TZelFormLink::LinkExecute() {
    TZelFormLink* link = this;
    // The handler receives the pointer by reference. It can cancel the call by setting it to null,
    // or put in another link, which isn't freed here.
    OnLinkBeforeExecute(link);
    if (!link || link->EmptyLink()) return;
    // From here on, the link that the handler chose counts, including its own SelfExecute. Its
    // OnLinkBeforeExecute isn't raised.
    if (link->SelfExecute)
        link->SelfExecute(link);
    else
        CallZelvarFormBridge(link->ModulNo, link->ProgramNo, link->ToJson());
}

QString TZelFormLink::ToString() const {
    QString text;
    for (int i = 0; i < Count(); ++i) text += Item(i)->CtrlName + u'=' + Item(i)->CtrlValue + u"\r\n"_s;
    return text;
}

QString TZelFormLink::ToJson() const { return ToAsciiJson({{"Controls", ControlsOf(*this)}}); }

QString TZelFormLink::ToJsonFull() const {
    return ToAsciiJson({{"Modul", ModulNo},
                        {"Program", ProgramNo},
                        {"Description", Description.toStdString()},
                        {"RaporHint", RaporHint.toStdString()},
                        {"Controls", ControlsOf(*this)}});
}

std::unique_ptr<TZelFormLink> TZelFormLink::Deserilize(const QString& Adata) {
    // With false as the last argument, a syntax error raises no exception but gives a discarded
    // value, which is no object and so leads to null.
    const Json json = Json::parse(Adata.toStdString(), nullptr, false);
    if (!json.is_object()) return nullptr;
    auto link = std::make_unique<TZelFormLink>();
    link->ModulNo = NumberOf(json, "Modul");
    link->ProgramNo = NumberOf(json, "Program");
    link->Description = TextOf(json, "Description");
    link->RaporHint = TextOf(json, "RaporHint");
    const auto controls = json.find("Controls");
    // A link without a control list is still returned, just without controls.
    if (controls == json.end() || !controls->is_array()) return link;
    for (const Json& control : *controls)
        if (control.is_object())
            link->AddControl(TextOf(control, "Name"), TextOf(control, "Value"), TextOf(control, "PropName"));
    return link;
}

QString TZelFormLink::Savetofile() const {
    const QString path = u"%1{%2}.zelvarLnk"_s.arg(GetTempFolder(), NewGuidText().toUpper());
    // Latin-1 loses nothing here because the JSON is pure ASCII.
    const QByteArray text = (ToJsonFull() + u"\r\n"_s).toLatin1();
    QFile file(path);
    // The path is returned only after a complete write and a successful flush, so a full disk
    // gives an empty text.
    return file.open(QIODevice::WriteOnly) && file.write(text) == text.size() && file.flush() ? path : QString();
}

#include "moc_form_link.cpp"
