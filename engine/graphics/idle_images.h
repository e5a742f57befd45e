#pragma once

namespace qn {

/// A window has left the screen. Within seconds everything is painted anew, and the very large pictures that this does
/// not ask for give up their textures; they are read again when they are next drawn.
void releaseIdleImagesSoon();

/// Its first half: from now on a very large picture counts as unused until it is drawn. False when none is loaded.
/// Image::dropUnused is the second.
bool suspectLargeImages();

}  // namespace qn
