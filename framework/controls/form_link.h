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
    TWinControl* RefCtrlName = nullptr;  // if set, the control of the open form that gives the value
    QString CtrlName;
    QString CtrlValue;
    QString CtrlPropName;  // the property to set, such as "Date" or "Checked"; empty for the text

    void Assign(TPersistent* source) override;
};

// A link that opens a program of the suite and fills the controls of its form, for example to show one employee's card.
// Links are made from records, stored behind report cells or sent as small files.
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
    QString RaporHint;  // the hint over a report cell
    void InitRaporHint(bool ADetail);

    TZelFormLinkControl* AddControl(const QString& name, const QString& value, const QString& property = {});
    TZelFormLinkControl* GetLinkControl(int index) const { return Item(index); }
    void SetLinkControl(int index, TZelFormLinkControl* control) { Item(index)->Assign(control); }

    bool EmptyLink() const { return ModulNo == -1 || ProgramNo == -1; }
    bool isInitialLink() const;  // whether it names no record yet
    bool isValid() const;
    QString HashID() const;  // equal for links to the same record

    void LinkExecute();
    Event<TZelFormLink*&> OnLinkBeforeExecute;  // may replace the link by another one
    Event<TZelFormLink*> SelfExecute;           // if set, called instead of opening the program

    QString ToString() const;  // a line "name=value" for each control
    // Both write an empty value as a blank, which empties its control. ToJson writes only the controls.
    QString ToJson() const;
    QString ToJsonFull() const;
    // Reads a link from its JSON text. Returns null if the text is no JSON object.
    static std::unique_ptr<TZelFormLink> Deserilize(const QString& Adata);
    // Saves the link to a new temporary file and returns its path, or an empty text if that fails.
    QString Savetofile() const;
};
