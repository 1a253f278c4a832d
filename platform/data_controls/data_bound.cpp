#include "platform/data_controls/data_bound.h"

#include "platform/controls/edit.h"

bool DataBound::AcceptChange(TCustomEdit& edit) {
    if (edit.Modified() && !link_->Editing()) {
        const QString text = edit.Text();
        const int caret = edit.SelStart();
        if (!link_->Edit()) {
            link_->Reset();
            return false;
        }
        // If this change has begun a new record, the control shows the empty field. So the typed text is put back.
        if (edit.Text() != text) {
            edit.SetText(text);
            edit.SetSelStart(caret);
        }
    }
    link_->Modify();
    return true;
}

TFieldDataLink* DataLinkOf(TComponent* control) {
    const auto* bound = dynamic_cast<const DataBound*>(control);
    return bound ? &bound->DataLink() : nullptr;
}
