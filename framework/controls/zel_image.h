#pragma once

#include "platform/controls/panel.h"

class TBitmap;
class TImage;
class TLabel;
class TSpeedButton;

bool IsPictureFile(const QString& name);

// The pictures and documents that are attached to a record, seen one at a time: an employee's photo and papers.
class TZelImage : public TCustomPanel {
    Q_OBJECT
    Q_PROPERTY(TTableType TableType READ TableType WRITE SetTableType)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(TNotifyEvent OnBeforeInsert MEMBER OnBeforeInsert)
    Q_PROPERTY(TNotifyEvent OnBeforeModify MEMBER OnBeforeModify)
    Q_PROPERTY(TNotifyEvent OnBeforeDelete MEMBER OnBeforeDelete)

public:
    // Whose attachments they are, as it is stored with each.
    enum TTableType { ttGenel = 0, ttStok = 1, ttCari = 2, ttPersonel = 3 };
    Q_ENUM(TTableType)

    explicit TZelImage(TComponent* owner = nullptr);
    ~TZelImage() override;

    // The record; without one there is nothing to be seen.
    const QString& Code() const { return code_; }
    void SetCode(const QString& code);
    TTableType TableType() const { return tableType_; }
    void SetTableType(TTableType type);
    bool ReadOnly() const { return readOnly_; }
    void SetReadOnly(bool readOnly);

    bool Founded() const { return position_ < attachments_.size(); }
    TBitmap* Picture() const;
    void AddFile(const QString& file = {}) { Store(file, true); }  // without a file it is asked for

    TNotifyEvent OnBeforeInsert, OnBeforeModify, OnBeforeDelete;

protected:
    void FilesDropped(const QStringList& files) override;

private:
    enum Button { First, Prior, Next, Last, Add, Change, Delete, Stretch, Open, Info, ButtonCount };
    struct Attachment {
        int number = 0;
        QString file, description, date;
        int size = 0;
        bool isPicture = false;
    };

    void ButtonClick(TObject* Sender);
    void Reload();
    void GoTo(size_t position);
    void ShowCurrent();
    void EnableButtons();
    void Store(const QString& file, bool isNew);
    void DeleteCurrent();
    void OpenCurrent();
    QByteArray Content() const;
    const Attachment& Current() const { return attachments_.at(position_); }

    TLabel* info_;
    TImage* picture_;
    std::array<TSpeedButton*, ButtonCount> buttons_;
    std::vector<Attachment> attachments_;
    size_t position_ = 0;
    QString code_;
    TTableType tableType_ = ttGenel;
    bool readOnly_ = false;
    bool tableExists_ = true;  // an older database has none
};
