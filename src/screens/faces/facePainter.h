#pragma once

#include "screens/faces/FaceProvider.h"

class QPainter;
class QPainterPath;

/// Draws a face into the request's size, from the origin on.
void paintFace(QPainter& painter, const FaceRequest& request);

/// Fills the shape; what doesn't fit is cut off at the sides. Dark when it is off.
void paintPicture(QPainter& painter, const QPainterPath& shape, const QImage& picture, bool on);
/// An amplifier's window: the light of its group behind dark slats; without light when it is off.
void paintLamp(QPainter& painter, const QRectF& window, double radius, const QString& key,
               Figure group, bool on);
/// A cabinet's window: one, two or four cones.
void paintCones(QPainter& painter, const QRectF& window, double radius, Figure cabinet, bool on);
