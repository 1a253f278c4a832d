#pragma once

#include <QRect>

#include "framework/controls/attachments.h"
#include "platform/controls/panel.h"

class TBitmap;
class TImage;
class TLabel;
class TSpeedButton;

// Shows the pictures and documents that are attached to a record, one at a time, such as an employee's photo and
// papers.
class TZelImage : public TCustomPanel {
    Q_OBJECT
    Q_PROPERTY(TTableType TableType READ TableType WRITE SetTableType)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(bool JustImages MEMBER JustImages)
    Q_PROPERTY(TZelImageNotify OnOpenContent MEMBER OnOpenContent)
    Q_PROPERTY(TZelImageNotify OnImagePreview MEMBER OnImagePreview)
    Q_PROPERTY(TNotifyEvent OnBeforeInsert MEMBER OnBeforeInsert)
    Q_PROPERTY(TNotifyEvent OnBeforeModify MEMBER OnBeforeModify)
    Q_PROPERTY(TNotifyEvent OnBeforeDelete MEMBER OnBeforeDelete)

public:
    // The kind of record that has the attachments. Its number is stored with each of them.
    enum TTableType {
        ttGenel,
        ttStok,
        ttCari,
        ttPersonel,
        ttDemirbas,
        ttUAKAriza,
        ttUAKMas,
        ttDagPlasiyer,
        ttBnkSubeSabit,
        ttBnkHesSabit,
        ttKullanP,
        ttFatura,
        ttSiparis,
        ttTeklif,
        ttCrmSatAkt,
        ttCrmPazarAkt,
        ttCrmPazarAktNot,
        ttCrmAday,
        ttCrmFirsat,
        ttIsemri,
        ttCrmSkySabit,
        ttCrmAnkSabit,
        ttCekSenet,
        ttDisTicTbl,
        ttYapKod,
        ttEsnOz,
        ttTalTekKalem,
        ttSipKalem,
        ttIrsKalem,
        ttFatKalem,
        ttAmbar,
        ttKVKKCari,
        ttKVKKKullan,
        ttIletisimIzinKayitlari,
        ttProformaKalem,
        ttPolice,
        ttMasrafMas,
        ttMasrafTra,
        ttFMAE
    };
    Q_ENUM(TTableType)

    using TZelImageNotify = Event<TObject*, int /*KayitNo*/, const QString& /*DosyaAdi*/, const QString& /*Aciklama*/>;
    enum Button {
        First,
        Prior,
        Next,
        Last,
        Add,
        Change,
        Delete,
        List,
        Stretch,
        Open,
        Info,
        ExternalDocument,
        ButtonCount
    };

    explicit TZelImage(TComponent* owner = nullptr);
    ~TZelImage() override;

    // The code of the record whose attachments are shown. Without a code nothing is shown.
    const QString& Code() const { return code_; }
    void SetCode(const QString& code);
    TTableType TableType() const { return tableType_; }
    void SetTableType(TTableType type);
    bool ReadOnly() const { return readOnly_; }
    void SetReadOnly(bool readOnly);

    bool Founded() const { return position_ < attachments_.size(); }
    TBitmap* Picture() const;
    void AddFile(const QString& file = {}) { Store(file, true); }  // without a file the user picks one

    TSpeedButton* GetButton(Button button) const { return buttons_[button]; }
    bool JustImages = false;  // shows only pictures, from the next record on

    TZelImageNotify OnOpenContent, OnImagePreview;
    TNotifyEvent OnBeforeInsert, OnBeforeModify, OnBeforeDelete;

protected:
    void FilesDropped(const QStringList& files) override;

private:
    void ButtonClick(TObject* Sender);
    void Reload();
    void GoTo(size_t position);
    void ShowCurrent();
    void EnableButtons();
    void Store(const QString& file, bool isNew);
    void DeleteCurrent();
    void OpenCurrent();
    void OfferToSave(const QString& whyNotOpened) const;
    void PickFromList();
    void OpenInDocumentSystem();
    void ToggleFullSize();
    const Attachment& Current() const { return attachments_.at(position_); }

    TLabel* info_;
    TImage* picture_;
    std::array<TSpeedButton*, ButtonCount> buttons_;
    std::vector<Attachment> attachments_;
    size_t position_ = 0;
    int lastPreviewId_ = 0;
    struct Place {
        TAlign align;
        QRect bounds;
    };
    std::optional<Place> ownPlace_;  // its normal place, while it fills its parent
    QString code_;
    TTableType tableType_ = ttGenel;
    bool readOnly_ = false;
    bool tableExists_ = true;  // older databases have no table EVRAK
};
