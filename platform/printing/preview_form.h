#pragma once

#include "platform/controls/form.h"
#include "platform/printing/page_view.h"
#include "platform/printing/preview_form.form.h"

// Shows the pages of a document one by one before it is printed.
class TPreviewForm : public TForm, public TPreviewFormComponents {
    Q_OBJECT

public:
    explicit TPreviewForm(TComponent* owner = nullptr) : TForm(owner) {}

    void SetDocument(const PrintDocument& document);  // `document` must outlive the window

    void FormCreate(TObject* Sender);
    void FormKeyDown(TObject* Sender, quint16& key, TShiftState shift);
    void PrintItClick(TObject* Sender);
    void SaveItClick(TObject* Sender);
    void TurnClick(TObject* Sender);
    void PageNumberChange(TObject* Sender);
    void ZoomChange(TObject* Sender);

    TPageView* Paper = nullptr;

private:
    void TurnTo(int page);

    const PrintDocument* document_ = nullptr;
    int page_ = 0;  // the shown page's number, from 1
};
