/*
 * Gives scripts access to a TFont. Members are found by name in one static table, and Invoke then
 * runs the table's function on this object. Each of these functions goes through Font(), which
 * checks that the font still exists, so a script may keep the object longer than the font lives.
 */
#include "framework/script/font_object.h"

#include "moc_font_object.cpp"
#include "platform/controls/font.h"

namespace {

const ClassRegistration<ZelPTFont> registration;

constexpr int NormalWeight = 400;
constexpr int BoldWeight = 700;
constexpr int LargestSize = 2048;

}  // namespace

std::shared_ptr<AutomationObject> ZelPTFont::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<FontObject>(&dynamic_cast<TFont&>(*object));
}

FontObject::FontObject(TFont* font) : font_(font) {}

TFont& FontObject::Font() const {
    // The QPointer becomes null when the font is destroyed. The cast below needs no check of the
    // type, because the constructor accepts nothing but a TFont.
    if (!font_) RaiseFault(ScriptFault::ObjectNotSet);
    return static_cast<TFont&>(*font_);
}

int FontObject::FindMember(QStringView name) const { return Members().Find(name); }
const void* FontObject::MemberTableKey() const { return &Members(); }
std::vector<QString> FontObject::MemberNames() const { return Members().Names(); }
Variant FontObject::Invoke(int member, Access access, std::span<Variant> arguments) {
    return Members().Invoke(*this, member, access, arguments);
}

const AutomationMembers& FontObject::Members() {
    using Self = FontObject;
    // The member pointers are captured by copy, since the static table outlives these local
    // helpers.
    const auto flag = [](bool (TFont::*get)() const) { return [get](Self& self) { return (self.Font().*get)(); }; };
    const auto setFlag = [](void (TFont::*set)(bool)) {
        return [set](Self& self, bool on) { (self.Font().*set)(on); };
    };
    // Weight is only a view of Bold. The limit is (400 + 700) / 2 = 550: writing 600 makes the
    // font bold and reads back as 700, while 550 makes it normal and reads back as 400.
    static const AutomationMembers members =
        MembersOf<Self>(u"Font"_s)
            .Property(
                u"Name"_s, [](Self& self) { return self.Font().Name(); },
                [](Self& self, const QString& name) { self.Font().SetName(name); })
            .Default()
            .Property(
                u"Size"_s, [](Self& self) { return self.Font().Size(); },
                [](Self& self, int points) {
                    // Negative sizes are accepted, too. 2048 and -2048 pass, but 2049 raises the
                    // error before the font is changed.
                    if (points < -LargestSize || points > LargestSize) throw ERangeError(u"Range check error"_s);
                    self.Font().SetSize(points);
                })
            .Property(u"Bold"_s, flag(&TFont::Bold), setFlag(&TFont::SetBold))
            .Property(u"Italic"_s, flag(&TFont::Italic), setFlag(&TFont::SetItalic))
            .Property(u"Underline"_s, flag(&TFont::Underline), setFlag(&TFont::SetUnderline))
            .Property(u"Strikethrough"_s, flag(&TFont::StrikeOut), setFlag(&TFont::SetStrikeOut))
            .Property(
                u"Weight"_s, [](Self& self) { return self.Font().Bold() ? BoldWeight : NormalWeight; },
                [](Self& self, int weight) { self.Font().SetBold(weight > (NormalWeight + BoldWeight) / 2); })
            .Property(
                u"Charset"_s, [](Self& self) { return self.Font().Charset; },
                [](Self& self, int charset) { self.Font().Charset = charset; });
    return members;
}
