#pragma once

#include "platform/controls/control.h"
#include "platform/runtime/string_list.h"

class TFont;

// Asks the user for something in a dialog that is no form, for example for a file. Execute returns whether he accepted;
// what he chose is in the properties then.
class TCommonDialog : public TComponent {
    Q_OBJECT

public:
    bool Execute();
    // Fired with true before a dialog opens and with false after it, for a program that others wait for.
    static Event<bool> OnModalState;

protected:
    using TComponent::TComponent;
    virtual bool Ask() = 0;
};

class TOpenDialog : public TCommonDialog {
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString Filter MEMBER Filter)
    Q_PROPERTY(int FilterIndex MEMBER FilterIndex)
    Q_PROPERTY(QString DefaultExt MEMBER DefaultExt)
    Q_PROPERTY(QString InitialDir MEMBER InitialDir)
    Q_PROPERTY(QString FileName MEMBER FileName)
    Q_PROPERTY(TOpenOptions Options READ Options WRITE SetOptions)

public:
    enum TOpenOption { ofOverwritePrompt = 1, ofPathMustExist = 2, ofFileMustExist = 4, ofAllowMultiSelect = 8 };
    Q_DECLARE_FLAGS(TOpenOptions, TOpenOption)
    Q_FLAG(TOpenOptions)

    explicit TOpenDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

    QString Title;
    QString Filter;       // "Metin dosyaları|*.txt|Tüm dosyalar|*.*"
    int FilterIndex = 1;  // counted from 1; afterwards the filter that the user chose
    QString DefaultExt;   // added to a name that was typed without an extension
    QString InitialDir;
    QString FileName;
    QStringList Files;  // all chosen files, where several can be chosen
    TOpenOptions Options() const { return options_; }
    void SetOptions(TOpenOptions options) { options_ = options; }

protected:
    bool Ask() override { return AskForFile(false); }
    bool AskForFile(bool toSave);

private:
    TOpenOptions options_;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TOpenDialog::TOpenOptions)

class TSaveDialog : public TOpenDialog {
    Q_OBJECT

public:
    explicit TSaveDialog(TComponent* owner = nullptr) : TOpenDialog(owner) {}

protected:
    bool Ask() override { return AskForFile(true); }
};

class TFolderDialog : public TCommonDialog {
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString Folder MEMBER Folder)

public:
    explicit TFolderDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

    QString Title;
    QString Folder;

protected:
    bool Ask() override;
};

class TFontDialog : public TCommonDialog {
    Q_OBJECT
    Q_PROPERTY(TFont* Font READ Font)
    Q_PROPERTY(int MaxFontSize MEMBER MaxFontSize)

public:
    explicit TFontDialog(TComponent* owner = nullptr);
    ~TFontDialog() override;

    TFont* Font() const { return font_.get(); }
    int MaxFontSize = 0;  // 0: no limit

protected:
    bool Ask() override;

private:
    std::unique_ptr<TFont> font_;
};
