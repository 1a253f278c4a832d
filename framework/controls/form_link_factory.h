#pragma once

#include "framework/controls/form_link.h"
#include "framework/controls/link_action.h"

// Makes the links to the programs of the suite, whose controls it knows by name.
class TZelFormlinkFactory {
public:
    TZelFormlinkFactory() = delete;

    // ActNone for a program that no link leads to.
    static TZelLinkAction GetLinkAction(int AModulNo, int AProgramNo);

    // Controls for which there is no value stay empty.
    static std::unique_ptr<TZelFormLink> GetZelLink(TZelLinkAction AnAction, const QStringList& AValue,
                                                    const Event<TZelFormLink*&>& ALinkBeforeExecute = {});
    // From {"Data":[{"CtrlName":"…","CtrlValue":"…"}]}; nothing when the text is no JSON.
    static std::unique_ptr<TZelFormLink> GetZelCustomLink(int AModulNo, int AProgramNo, const QString& AData);
    // To the record that the user picks; nothing for a program that no link leads to.
    static std::unique_ptr<TZelFormLink> GetZelLinkWithLookup(int AModulNo, int AProgramNo);
    // The picked values parted by ";". Empty when nothing was picked, or there is nothing to pick from.
    static QString ShowActionLookup(TZelLinkAction AnAction);

    // All but the description and the events.
    static void CopyLink(const TZelFormLink& ASourceLink, TZelFormLink& ATargetLink);
};
