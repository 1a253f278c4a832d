#pragma once

#include "platform/components/collection.h"
#include "platform/runtime/event.h"

class TWinControl;

// A value for a control of the form that a link opens.
class TZelFormLinkControl : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString CtrlName MEMBER CtrlName)
    Q_PROPERTY(QString CtrlValue MEMBER CtrlValue)
    Q_PROPERTY(QString CtrlPropName MEMBER CtrlPropName)

public:
    TWinControl* RefCtrlName = nullptr;  // where the link was made on an open form
    QString CtrlName;
    QString CtrlValue;
    QString CtrlPropName;  // "Date", "Checked"; the text when empty

    void Assign(TPersistent* source) override;
};

// Leads to a program of the suite and fills the controls of its form: to the card of one employee, to an invoice. Made
// from records, kept behind cells of reports, sent as a small file.
class TZelFormLink : public TCollectionOf<TZelFormLinkControl> {
    Q_OBJECT
    Q_PROPERTY(int ModulNo MEMBER ModulNo)
    Q_PROPERTY(int ProgramNo MEMBER ProgramNo)
    Q_PROPERTY(QString Description MEMBER Description)
    Q_PROPERTY(QString RaporHint MEMBER RaporHint)

public:
    explicit TZelFormLink(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

    int ModulNo = -1;
    int ProgramNo = -1;
    QString Description;
    QString RaporHint;  // over the cell of a report
    void InitRaporHint(bool ADetail);

    TZelFormLinkControl* AddControl(const QString& name, const QString& value, const QString& property = {});
    TZelFormLinkControl* GetLinkControl(int index) const { return Item(index); }
    void SetLinkControl(int index, TZelFormLinkControl* control) { Item(index)->Assign(control); }

    bool EmptyLink() const { return ModulNo == -1 || ProgramNo == -1; }
    bool isInitialLink() const;  // names no record yet
    bool isValid() const;
    QString HashID() const;  // the same for links to the same record

    void LinkExecute();
    Event<TZelFormLink*&> OnLinkBeforeExecute;  // may put another link in its place
    Event<TZelFormLink*> SelfExecute;           // instead of opening the program

    QString ToString() const;  // a line for each control
    // An empty value becomes a blank, so that the control it is for is emptied.
    QString ToJson() const;
    QString ToJsonFull() const;
    // Nothing when the text is no link.
    static std::unique_ptr<TZelFormLink> Deserilize(const QString& Adata);
    // The path of a new file; empty when it cannot be written.
    QString Savetofile() const;
};
