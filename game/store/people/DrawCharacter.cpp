// Figures: a sheet of the body package, worn by a character's own head and clothes.
#include "game/store/AppDraw.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/store/people/Human.h"

namespace game {
namespace {

// What the image number of a sheet's sprite stands for
constexpr int kHeadSlot = 0, kUmbrellaSlot = 2, kFirstClothesSlot = 100;

/// Faces lie side by side in a head's image; a sheet shows the plain one, from the front, in this row.
constexpr int kFaceRow = 24;
// The flag that calls for a face, and the face's top left corner in the head's image.
struct Face {
    int flag, u, v;
};
// The order is the precedence: WearFace takes the first match, so a figure both happy and sad
// looks happy.
constexpr Face kFaces[] = {{Human::FLAG_FACE_HAPPY, 24, 24},
                           {Human::FLAG_FACE_SURPRISE, 48, 24},
                           {Human::FLAG_FACE_SAD, 72, 24},
                           {Human::FLAG_FACE_SLEEP, 24, 0},
                           {Human::FLAG_FACE_WAKEUP, 48, 0}};

// The image numbers of a head and a body; -1 where no record was found.
struct Looks {
    int head = -1, body = -1;
};

template <class Record>
Looks LooksOf(const Record* record) {
    return record ? Looks{record->imgHead_, record->imgBody_} : Looks();
}

Looks LooksOf(int type, int charaId) {
    switch (type) {
        case AppDraw::CLERK:
            return LooksOf(Data::clerkData.Find(charaId));
        case AppDraw::RIVAL_CLERK:
            return LooksOf(Data::rivalClerkData.Find(charaId));
        case AppDraw::ALLIANCE:
            // An alliance has no looks of its own, so its number leads to the event customer who
            // stands for it.
            return LooksOf(Data::eventCustomerData.Find(Data::allianceData[charaId].eventCustomerId_));
        case AppDraw::EVENT_CUSTOMER:
            return LooksOf(Data::eventCustomerData.Find(charaId));
        default:
            return LooksOf(Data::customerData.Find(charaId));
    }
}

void WearFace(Sprite& sprite, int flagFace) {
    const auto* face = std::ranges::find_if(kFaces, [&](const Face& each) { return flagFace & each.flag; });
    // Only a sprite from the row of the plain face is changed. Heads cut from another row keep
    // their picture, whatever the flags say.
    if (sprite.V != kFaceRow || face == std::end(kFaces)) return;
    sprite.U = face->u;
    sprite.V = face->v;
}

}  // namespace

// Goes through one frame of the sheet and replaces the numbers of head, clothes and umbrella by
// the character's own images. Other sprites keep their number in the body package.
void AppDraw::DrawCharacter(Graphics& g, int type, int x, int y, int charaId, int sebId, int frame,
                            int forceBodyId, const Human* human, int forceFlagFace) {
    const Ref<Seb>& sheet = Res::GetSeb(Res::Package::body, sebId);
    // A sheet without frames must stop here, as the frame count is the divisor below.
    if (!sheet || sheet->GetMaxFrame() < 1) return;
    const Looks looks = LooksOf(type, charaId);
    const UmbrellaData* umbrella = human ? Data::umbrellaData.Find(human->GetLooks().umbrella) : nullptr;
    // A forced face comes before the human's own, and -1 means none is forced. A forced 0 matches
    // no entry and so shows the plain face.
    const int flagFace = forceFlagFace != -1 ? forceFlagFace : human ? int{human->flag_face_} : 0;

    // The frame may grow without end: with 8 frames, 19 shows frame 3. Each sprite is a copy, so
    // the changes below don't touch the sheet.
    for (Sprite sprite : sheet->GetSprites(frame % sheet->GetMaxFrame())) {
        if (!sprite || !sprite.IsImage() || IsLight(sprite.TexId)) continue;
        // Kept from the start, because id changes below but the choice of package still depends on
        // the slot.
        const bool isHead = sprite.TexId == kHeadSlot;
        int id = sprite.TexId;
        if (isHead) {
            id = looks.head;
            WearFace(sprite, flagFace);
        } else if (id >= kFirstClothesSlot) {
            id = forceBodyId != -1 ? forceBodyId : looks.body;
        } else if (id == kUmbrellaSlot && umbrella) {
            id = umbrella->img_;
        }
        const Ref<Image>& image = Res::GetImage(isHead ? Res::Package::head : Res::Package::body, id);
        // The draw call gets a list of a single image, so the sprite has to point to its entry 0.
        sprite.TexId = 0;
        if (image)
            sheet->Draw(g, static_cast<float>(x), static_cast<float>(y), std::span(&image, 1), nullptr,
                        sprite);
    }
}

void AppDraw::DrawHuman(Graphics& g, int x, int y, int sebId, int frame, const Human& human, bool showName) {
    const Human::Looks looks = human.GetLooks();
    // The uniform goes in as the forced body; at -1 the figure wears its own clothes.
    DrawCharacter(g, looks.type, x, y, looks.charaId, sebId, frame, looks.uniform, &human);
    if (showName && MainScreen::IsDrawDebug())
        g.DrawString(human.ToString(), static_cast<float>(x), static_cast<float>(y));
}

int AppDraw::UniformOf(int mapId) {
    return Data::clerkUniformData[port::At(PlayerData::GetInstance().map_uniformType_, mapId)].img_;
}

void AppDraw::DrawGauge(Graphics& g, const Ref<Image>& gauge, float centerX, float y, int value, int max) {
    // The width serves twice: half of it centres the gauge, and all of it stands for max. On a
    // gauge 40 wide, 3 of 12 gives 10.
    const int width = gauge->GetWidth();
    AppData::DrawGauge(g, gauge, centerX - static_cast<float>(width / 2), y,
                       Util::RateConvert(value, 0, max, 0, width, true));
}

}  // namespace game
