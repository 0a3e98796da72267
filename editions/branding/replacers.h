#pragma once
#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// Something on the same object that an institution can replace. What stood there at the beginning comes back when there
// is no institution.
class InstitutionReplacer : public Component {
public:
    void InstitutionChanged() { Apply(); }

    void OnCreate() override;
    void OnDestroy() override;

protected:
    virtual bool FindTarget() = 0;  // and remembers what it shows; false after a message where there is none
    virtual void Restore() = 0;
    virtual bool Replace(const std::string& institution) = 0;  // false while the files haven't arrived

    void Apply();

private:
    static Routine ReplaceWhenThere(Ref<InstitutionReplacer> self, std::string institution);
};

class WhitelabelColorReplacer : public InstitutionReplacer {
public:
    std::string colorTag = "MainColor";

protected:
    bool FindTarget() override;
    void Restore() override { target_->SetColor(origColor); }
    bool Replace(const std::string& institution) override;

private:
    Ref<Graphic> target_;
    Color origColor;
};

class WhitelabelImageReplacer : public InstitutionReplacer {
public:
    std::string imageName = "mainLogo";

protected:
    bool FindTarget() override;
    void Restore() override { target_->SetSprite(origSprite); }
    bool Replace(const std::string& institution) override;

private:
    Ref<Image> target_;
    std::shared_ptr<Sprite> origSprite;
};

class WhitelabelTextReplacer : public InstitutionReplacer {
public:
    std::string textTag = "title";

protected:
    bool FindTarget() override;
    void Restore() override;
    bool Replace(const std::string& institution) override;

private:
    Ref<RichLabel> target_;
    std::string origText;
};
