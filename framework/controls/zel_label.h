#pragma once

#include "framework/controls/form_link.h"
#include "platform/controls/label.h"

// A label that can link to a record of another program. A double click opens the link if ZelFormLinkEnabled and
// OnZellinkExecute are set.
class TZelLabel : public TLabel {
    Q_OBJECT
    Q_PROPERTY(bool ZelFormLinkEnabled MEMBER ZelFormLinkEnabled)
    Q_PROPERTY(TZelFormLink* ZelFormLink READ ZelFormLink WRITE SetZelFormLink)
    Q_PROPERTY(TNotifyEvent OnZellinkExecute MEMBER OnZellinkExecute)

public:
    explicit TZelLabel(TComponent* owner = nullptr) : TLabel(owner) {}

    bool ZelFormLinkEnabled = false;
    TZelFormLink* ZelFormLink() { return &link_; }
    void SetZelFormLink(TZelFormLink* link) { link_.Assign(link); }
    TNotifyEvent OnZellinkExecute;  // before the link is followed

    void DblClick() override;

protected:
    void MouseEnter() override;
    void MouseLeave() override;

private:
    void LookLikeLink(bool link);

    TZelFormLink link_{this};
};
