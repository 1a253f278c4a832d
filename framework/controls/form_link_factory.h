#pragma once

#include "framework/controls/form_link.h"
#include "framework/controls/link_action.h"

// Builds the links to the suite's programs. It knows the names of the controls in their forms.
class TZelFormlinkFactory {
public:
    TZelFormlinkFactory() = delete;

    // Finds the link action of a program. Returns ActNone if no link leads to it.
    static TZelLinkAction GetLinkAction(int AModulNo, int AProgramNo);

    // Builds the link of an action. Controls without a value in `AValue` stay empty.
    static std::unique_ptr<TZelFormLink> GetZelLink(TZelLinkAction AnAction, const QStringList& AValue,
                                                    const Event<TZelFormLink*&>& ALinkBeforeExecute = {});
    // Builds a link from {"Data":[{"CtrlName":"…","CtrlValue":"…"}]}. Returns null if the text is no JSON.
    static std::unique_ptr<TZelFormLink> GetZelCustomLink(int AModulNo, int AProgramNo, const QString& AData);
    // Builds a link to the record that the user picks. Returns null for a program to which no link leads.
    static std::unique_ptr<TZelFormLink> GetZelLinkWithLookup(int AModulNo, int AProgramNo);
    // Returns the picked values, separated by ";". The text is empty if nothing was picked or the action has no
    // look-up.
    static QString ShowActionLookup(TZelLinkAction AnAction);

    // Copies everything except the description and the events.
    static void CopyLink(const TZelFormLink& ASourceLink, TZelFormLink& ATargetLink);
};
