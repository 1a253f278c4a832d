/*
 * Puts a filter between a stored formula and the objects it works with. WrapForFormula chooses the
 * list of permitted members by the type name of the object, unless the caller gives a list.
 * FormulaObject then checks names in FindMember and writes in Invoke, and passes everything else
 * on to the wrapped object. Objects that come back as results go through WrapForFormula again, so
 * the filter follows a formula from a query to its fields.
 */
#include "framework/script/formula_objects.h"

#include <unordered_map>

#include "framework/data/zel_com_query.h"
#include "framework/reports/user_columns/column_query.h"
#include "framework/script/company_select.h"
#include "framework/script/query_objects.h"

namespace {

// Stands for all members only if it is the whole list; it is not a pattern within a list of names.
constexpr QStringView AllMembers = u"*";

// Returns the members that formulas may use, by interface. Interfaces that are missing here have none.
QStringView MembersForFormulas(const QString& interfaceName) {
    static const std::unordered_map<QString, QStringView> members = {
        {u"ICore"_s, u"ZelLibWin32 ZelLibDB ZelLibDate ZelLibSession ZelLibLocalizationConvert"},
        {u"ICoreWin32"_s,
         u"ZelStrToFloat ZelFloatToStr ZelStrToInt KarekterDoldur ShowZelvarMesaj AnaUygulamaSurumu TamSayi "
         "OnayliSurumKontrol ZelvarIleSeslendir RaiseZelvarException Delay GetNewStrList KrediKartNoDogrula "
         "OzelParamDegerOku OzelParamVarMi YaziIlePara YaziIleParaIng"},
        {u"ICoreDB"_s, u"DBDateStr DBFloatStr Trnk DBNull DBNullConstant CrossDBTableName GetNewQuery"},
        {u"ICoreDate"_s, AllMembers},
        {u"ICoreSession"_s, AllMembers},
        {u"ICoreLocalizationConvert"_s, AllMembers},
        {u"IIntXQuery"_s,
         u"First Last Next Prior MoveBy Open Close Found EOF BOF IsEmpty Active RecSQL SQL Params Fields FieldCount "
         "FieldByName ZelvarProgram DataBaseType"},
        {u"IZelJastrel"_s,
         u"First Last Next Prior NextEOFCheck PriorBOFCheck MoveBy Open Close Found EOF BOF IsEmpty Active State "
         "RecSQL SQL SQLText Params Fields FieldCount FieldByName DateTimeToDB FloatToDB"},
        {u"IIntField"_s, u"FieldName DataType AsString AsInteger AsDateTime AsVariant AsFloat"},
        {u"IZelField"_s, u"FieldName DataType AsString AsInteger AsDateTime AsVariant AsFloat DisplayText"},
        {u"IIntStrings"_s, u"Text Add Append Items"},
        {u"IZelStrings"_s, u"Text Add Append Items Count Delete Clear Strings"},
    };
    const auto found = members.find(interfaceName);
    return found == members.end() ? QStringView() : found->second;
}

// Applies in addition to the list of the interface: a formula may read FieldName of a field but
// not assign it.
constexpr QStringView WritableMembers = u"Active Params SQL SQLText Strings Text";

bool MayUse(QStringView members, QStringView name) { return members == AllMembers || IsInNameList(members, name); }

[[noreturn]] void Refuse(QStringView member) {
    throw Exception(u"Formülde %1 kullanılamaz. Formülden çıkarınız."_s.arg(member));
}

class FormulaObject final : public AutomationObject {
public:
    FormulaObject(std::shared_ptr<AutomationObject> object, const QString& company, QStringView members)
        : object_(std::move(object)), company_(company), members_(members) {}

    QString TypeName() const override { return object_->TypeName(); }
    int FindMember(QStringView name) const override {
        const int member = object_->FindMember(name);
        // A name that the object does not know is returned as NoMember, so that the caller can
        // deal with it as usual. Only a member that exists but is not permitted raises the error.
        if (member != NoMember && !MayUse(members_, name)) Refuse(name);
        return member;
    }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        if (access == Access::Put || access == Access::PutObject) {
            // Member numbers start at 1, so member 3 has the name at index 2. The names must come
            // from the wrapped object, because MemberNames() of this class leaves some out, which
            // would shift the indexes. The default member has no name of its own here, so the type
            // name is checked and shown in the error.
            const QString name = member == DefaultMember ? TypeName() : object_->MemberNames()[size_t(member - 1)];
            if (!IsInNameList(WritableMembers, name)) Refuse(name);
        }
        // Works on a copy, so the caller's arguments keep their wrappers. The wrapped object must
        // get the original objects, as it does not know FormulaObject.
        std::vector<Variant> own(arguments.begin(), arguments.end());
        for (Variant& argument : own)
            if (const auto* given = argument.IsObject() ? dynamic_cast<FormulaObject*>(argument.Object()) : nullptr)
                argument = given->object_;
        const Variant result = object_->Invoke(member, access, own);
        // An empty object reference is returned as it is. Other objects get the list for their own
        // type, even if this wrapper was given a special one.
        return result.IsObject() && result.Object() ? WrapForFormula(result.ToObject(), company_) : result;
    }
    std::vector<QString> MemberNames() const override {
        std::vector<QString> names = object_->MemberNames();
        std::erase_if(names, [this](const QString& name) { return !MayUse(members_, name); });
        return names;
    }

private:
    const std::shared_ptr<AutomationObject> object_;
    const QString company_;
    // Only a view: the text of a list given to WrapForFormula must outlive the wrapper.
    const QStringView members_;
};

}  // namespace

std::shared_ptr<AutomationObject> WrapForFormula(std::shared_ptr<AutomationObject> object, const QString& company,
                                                 QStringView members) {
    // A query object is replaced by a new one that runs on a CompanyQuery for this company;
    // nothing of the old object is carried over. With a given list the object itself is kept,
    // which is why such a list must not contain members that open a query.
    if (members.isEmpty()) {
        if (dynamic_cast<TZelComQuery*>(object.get()))
            object = std::make_shared<TZelComQuery>(new CompanyQuery(company), true, GetThreadStackGlobal());
        if (dynamic_cast<TZelIntXQuery*>(object.get()))
            object = std::make_shared<TZelIntXQuery>(new CompanyQuery(company), true);
    }
    // Catches secret columns however the formula reached the field, by name or through a list,
    // since both results come through here. It also applies when the caller gives a list.
    if (const int name = object->FindMember(u"FieldName"); name != AutomationObject::NoMember)
        if (const QString field = object->Invoke(name, AutomationObject::Access::Get, {}).ToText();
            IsSecretColumn(field))
            throw Exception(u"Formülde %1 alanı kullanılamaz. Formülden çıkarınız."_s.arg(field));
    // Must come after the exchange of queries above and before the object is moved away below.
    const QStringView allowed = members.isEmpty() ? MembersForFormulas(object->TypeName()) : members;
    return std::make_shared<FormulaObject>(std::move(object), company, allowed);
}
