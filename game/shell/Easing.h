#pragma once

/// Curves from `min` at t = 0 to `max` at t = total, cut to whole numbers. The end comes before the start.
namespace game::Easing {

int Linear(double t, double total, double max, double min);
int InQuad(double t, double total, double max, double min);
int OutQuad(double t, double total, double max, double min);
int InCubic(double t, double total, double max, double min);
/// Half way at t = total, and at the end at twice that.
int InOutCubic(double t, double total, double max, double min);
int InQuart(double t, double total, double max, double min);
int OutQuint(double t, double total, double max, double min);
int OutSine(double t, double total, double max, double min);
int InBounce(double t, double total, double max, double min);
int OutBounce(double t, double total, double max, double min);

}  // namespace game::Easing
