#pragma once

#include "game/formkit/Kit.h"

#include <array>
#include <span>
#include <vector>

namespace MyFormEditor {

/// Where a sprite goes when it is mirrored: about the base point, nowhere, or only its offset.
enum class SEB_ORIGIN_KIND { CENTER, LEFT_OLD, DEFAULT, LEFT };

/// How a frame of a sheet is drawn: `{.img = face, .scale = 0.5f, .flip = 1}`
struct SebLook {
    int img = -1;    // an image of the package in place of the sheet's own
    int layer = -1;  // -1: all
    float scale = 1;
    int anchor = 17;  // counts only at scale 1
    int flip = 0;     // 1 mirrored, 2 upside down
    SEB_ORIGIN_KIND origin = SEB_ORIGIN_KIND::CENTER;
};

/// Drawing from a package. What it lacks isn't drawn; frames start again after the last one.
namespace ResourceManagerExtension {

enum FLIP_MODE { NONE, HORIZONTAL, VERTICAL };

/// Null when there is none; a gap is reported like a missing picture.
const Ref<Image>& FindImage(const ResourceManager& source, int imgId);
const Ref<Seb>& FindSeb(const ResourceManager& source, int sebId);

/// Only the look's layer, if it names one.
void DrawSebImg(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                const SebLook& look = {});
/// Each layer with its image; those with a negative one are left out. The scale is in percent.
void DrawSebImg(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                std::span<const int> imgIds, int scale);
/// Frame -1 is the sheet's current one.
void DrawSebEx(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame, int scale,
               int anchor, SEB_ORIGIN_KIND origin = SEB_ORIGIN_KIND::CENTER);
/// To whole pixels, without mirrors.
void DrawScaledSeb(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                   int layer, int scale);

/// Nothing in this game uses it.
struct AnimationTransform {
    int x = 0, y = 0, scaleX = 100, scaleY = 100, angle = 0;
};
/// Something pops up, overshoots twice and rests from frame 18 on.
AnimationTransform PopOut(int frame);

/// For each image the number of its option "a" in the package's list, and 0.
std::vector<std::array<int, 2>> LoadImageAnimationInfos(const ResourceManager& source);

}  // namespace ResourceManagerExtension

namespace SebImage {

/// All layers; the look's image goes on the layer that it names.
void Draw(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
          const SebLook& look = {});
/// An image for each layer (-1: its own); layers beyond them are left out, unless there are none.
void Draw(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
          std::span<const int> imgIds, const SebLook& look, std::span<const bool> isVisibleLayers = {});

}  // namespace SebImage
}  // namespace MyFormEditor
