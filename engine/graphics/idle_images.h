#pragma once

namespace qn {

/// Call when a window closes. Within seconds everything is repainted, and the very large pictures that were not drawn
/// release their textures; they are read again when next needed.
void releaseIdleImagesSoon();

/// Frames leave out a picture that takes long to unpack until it is there. Off, they wait for it.
inline bool slowImagesComeLater = false;

/// The mark phase: a very large picture now counts as unused until it is drawn. False when none is loaded.
/// Image::dropUnused is the sweep.
bool suspectLargeImages();

}  // namespace qn
