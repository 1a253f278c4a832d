/*
 * Translates between link actions, program numbers and filled links, using two tables: the link
 * templates, and the look-ups by which a user picks a record. GetLinkAction searches the templates
 * by program, while GetZelLink takes the action as an index into them and distributes the given
 * values to the controls. GetZelLinkWithLookup chains these steps: program to action, action to
 * look-up, picked values to link. The picked values come back through ThreadLastValue, which the
 * look-up shares with its caller.
 */
#include "framework/controls/form_link_factory.h"

#include "framework/controls/link_lookups.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/program_rights_list.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/services/parameter_cache.h"
#include "platform/services/json.h"

namespace {

constexpr int MaxPickedValueCount = 9;
// An index that is outside any value list, so the control gets an empty text.
constexpr int NoValue = -1;
constexpr std::pair OtherBankAccountsProgram{37, 59};

struct LinkTemplate {
    // GetLinkAction finds only rows marked ByProgram. The others can be reached only by their
    // action, for example where several actions lead to one program.
    enum Finding { ByProgram, OnlyByName };
    struct Control {
        QStringView name;
        // The position in the caller's value list, counted from 0. With the values 100 and 2, a
        // control with position 1 gets 2.
        int value;
        QStringView property;
    };

    TZelLinkAction action;
    int module;
    int program;
    Finding finding;
    std::vector<Control> controls;
};

const std::vector<LinkTemplate>& Templates() {
    // GetZelLink uses the action as an index, so the rows must stand in the same order as the
    // values of TZelLinkAction, without gaps.
    static const std::vector<LinkTemplate> templates = {
#define LINK_ACTION(action, module, program, finding, ...) \
    {action, module, program, LinkTemplate::finding, {__VA_ARGS__}},
#include "framework/controls/link_actions.inc"
#undef LINK_ACTION
    };
    return templates;
}

bool UsesParentWorkOrders() {
    TXQuery* const production = OpenCachedParamQuery(PRM_URETIM);
    // Without the parameter query, parent work orders count as unused.
    return production && production->FieldByName(u"USTISEMRIKULLANIMI")->AsString() == u"E";
}

void AddControls(TZelFormLink& link, const LinkTemplate& target, const QStringList& values) {
    if (target.action == ActFiktif) {
        // This action has no fixed controls: each value gets a control without a name.
        for (const QString& value : values) link.AddControl({}, value);
    } else if (target.action == ActKasaKayit && !IsApprovedVersionAtLeast(9, 0, 18)) {
        link.AddControl(u"cfisno"_s, values.value(0));  // older databases identify cash records by a number
    } else if (target.action == ActDepoKodu && values.value(0) == u"0") {
        link.AddControl(target.controls[0].name.toString(), {});  // warehouse code 0 means no warehouse
    } else {
        // A position beyond the end of the list gives an empty text, so callers may pass fewer
        // values than the template has controls.
        for (const LinkTemplate::Control& control : target.controls)
            link.AddControl(control.name.toString(), values.value(control.value), control.property.toString());
    }
}

QString TextOf(LinkLookup::Text text) { return GetTextById(text.number, text.module); }

QString ConditionOf(const LinkLookup& lookup) {
    QString condition = lookup.condition.toString();
    // The conditions are written for SQL Server. On other databases, the function's name is
    // replaced wherever it occurs in the text.
    if (!IsSqlServer()) condition.replace(u"ISNULL"_s, GetIsNullFunc());
    // The branch restriction is appended with And, so the condition must not be empty, and an Or
    // in it needs brackets to stay together.
    return lookup.ownBranchOnly ? condition + u" And "_s + Session().WhereXValue() : condition;
}

// Its constructor installs the look-up test at program start. The tables are only consulted when
// the test is called.
const struct Entry {
    Entry() {
        FormLinkHasLookup = [](int module, int program) {
            return LinkLookups().contains(TZelFormlinkFactory::GetLinkAction(module, program));
        };
    }
} entry;

}  // namespace

TZelLinkAction TZelFormlinkFactory::GetLinkAction(int AModulNo, int AProgramNo) {
    // Answered before the table is searched, so this program leads to the bank account action
    // whatever the templates say.
    if (std::pair(AModulNo, AProgramNo) == OtherBankAccountsProgram) return ActBankaHesapKayıtları;
    // The first matching row wins, so the order matters if several rows with ByProgram name the
    // same program.
    const auto found = std::ranges::find_if(Templates(), [&](const LinkTemplate& each) {
        return each.module == AModulNo && each.program == AProgramNo && each.finding == LinkTemplate::ByProgram;
    });
    if (found == Templates().end()) return ActNone;
    // The template names the action for closed orders; the parameter switches it to its
    // counterpart.
    return found->action == ActIsEmriUstIEKapali && UsesParentWorkOrders() ? ActIsEmriUstIEAcik : found->action;
}

std::unique_ptr<TZelFormLink> TZelFormlinkFactory::GetZelLink(TZelLinkAction AnAction, const QStringList& AValue,
                                                              const Event<TZelFormLink*&>& ALinkBeforeExecute) {
    auto link = std::make_unique<TZelFormLink>();
    // Set even for an unknown action, because LinkExecute raises the event before it tests for an
    // empty link. The handler can thus still supply a link.
    link->OnLinkBeforeExecute = ALinkBeforeExecute;
    // The cast makes a negative action a huge number, so one comparison catches both ends. Such a
    // link keeps -1 as its numbers and counts as empty.
    if (size_t(AnAction) >= Templates().size()) return link;
    const LinkTemplate& target = Templates()[AnAction];
    link->ModulNo = target.module;
    link->ProgramNo = target.program;
    AddControls(*link, target, AValue);
    return link;
}

std::unique_ptr<TZelFormLink> TZelFormlinkFactory::GetZelCustomLink(int AModulNo, int AProgramNo,
                                                                    const QString& AData) {
    const Json json = Json::parse(AData.toStdString(), nullptr, false);
    // Only a syntax error gives null. JSON without a Data array gives a link that has its numbers
    // but no controls.
    if (json.is_discarded()) return nullptr;
    auto link = std::make_unique<TZelFormLink>();
    link->ModulNo = AModulNo;
    link->ProgramNo = AProgramNo;
    if (const Json data = JsonMember<Json>(json, "Data"); data.is_array())
        for (const Json& control : data)
            link->AddControl(JsonMemberText(control, "CtrlName"), JsonMemberText(control, "CtrlValue"));
    return link;
}

std::unique_ptr<TZelFormLink> TZelFormlinkFactory::GetZelLinkWithLookup(int AModulNo, int AProgramNo) {
    const TZelLinkAction action = GetLinkAction(AModulNo, AProgramNo);
    if (action == ActNone) return nullptr;
    // A pick of 100;2 fills the values 100 and 2. If nothing was picked, the split gives one empty
    // value, and the result is a link for which isInitialLink is true, not null.
    return GetZelLink(action, ShowActionLookup(action).split(u';'));  // only at ";", because codes may contain blanks
}

QString TZelFormlinkFactory::ShowActionLookup(TZelLinkAction AnAction) {
    const auto found = LinkLookups().find(AnAction);
    if (found == LinkLookups().end()) return {};
    const LinkLookup& definition = found->second;
    TLookup lookup{.table = definition.table.toString(),
                   .title = TextOf(definition.caption),
                   .restriction = ConditionOf(definition),
                   .returnCount = MaxPickedValueCount};
    for (const LinkLookup::Field& field : definition.fields)
        lookup.columns.push_back({field.name.toString(), TextOf(field.caption), field.type});
    // Cleared first so that a cancelled look-up doesn't return the values of an earlier one.
    ThreadLastValue.clear();
    ShowLookup(lookup);
    return ThreadLastValue;
}

void TZelFormlinkFactory::CopyLink(const TZelFormLink& ASourceLink, TZelFormLink& ATargetLink) {
    // Clearing the target would otherwise destroy the controls that are about to be copied.
    if (&ASourceLink == &ATargetLink) return;
    ATargetLink.Clear();
    ATargetLink.ModulNo = ASourceLink.ModulNo;
    ATargetLink.ProgramNo = ASourceLink.ProgramNo;
    ATargetLink.RaporHint = ASourceLink.RaporHint;
    for (int i = 0; i < ASourceLink.Count(); ++i) {
        const TZelFormLinkControl& control = *ASourceLink.Item(i);
        // AddControl doesn't take the control reference, so it is set afterwards. Only the pointer
        // is copied: both links then refer to the same control of the form.
        ATargetLink.AddControl(control.CtrlName, control.CtrlValue, control.CtrlPropName)->RefCtrlName =
            control.RefCtrlName;
    }
}
