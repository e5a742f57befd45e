/*
 * Reads the clipboard as text with plain blanks. Under X11 the owner is asked and the receiver
 * kept until the window's events bring the answer; where that cannot be done, the text is fetched
 * at once and handed over before readClipboard returns.
 */
#include "engine/graphics/clipboard.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <utility>

#include "engine/base/text.h"

#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/Xlib.h>
#endif

namespace qn {

std::string withPlainBlanks(std::string_view utf8) {
  return fromUtf8(replaceAll(replaceAll(utf8, "\u00A0", " "), "\u200B", ""));
}

std::string clipboardNow() {
  char* text = SDL_GetClipboardText();
  const std::string out = withPlainBlanks(text ? text : "");
  SDL_free(text);
  return out;
}

#if defined(SDL_VIDEO_DRIVER_X11)

namespace {

// Holds one request: a later one replaces a receiver that still waits.
std::function<void(const std::string&)> receiver;

/// The property of our window in which the answer comes.
Atom answerIn(Display* display) { return XInternAtom(display, "CLIPBOARD_ANSWER", False); }

/// False where nobody holds the clipboard, or it is none of X11.
bool ask() {
  SDL_SysWMinfo info;
  // SDL wants the version filled in before it gives window details.
  SDL_VERSION(&info.version);
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  if (!window || !SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return false;
  Display* display = info.info.x11.display;
  const Atom clipboard = XInternAtom(display, "CLIPBOARD", False), text = XInternAtom(display, "UTF8_STRING", False);
  if (XGetSelectionOwner(display, clipboard) == None) return false;
  // SDL leaves these events out by default; hearClipboard turns them off again after the answer.
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
  XConvertSelection(display, clipboard, text, answerIn(display), info.info.x11.window, CurrentTime);
  // Otherwise the request could linger in Xlib's buffer.
  XFlush(display);
  return true;
}

std::string textOf(const XSelectionEvent& answer) {
  if (answer.property == None) return {};
  // 2^18 units make 1 MiB; text beyond that is cut off.
  constexpr long kLongest = 1 << 18;  // in units of 4 bytes
  Atom kind = None;
  int bits = 0;
  unsigned long length = 0, left = 0;
  unsigned char* bytes = nullptr;
  XGetWindowProperty(answer.display, answer.requestor, answer.property, 0, kLongest, True, AnyPropertyType, &kind,
                     &bits, &length, &left, &bytes);
  // Other formats than 8 bits are no text and give an empty string.
  const std::string text(reinterpret_cast<const char*>(bytes), bits == 8 ? length : 0);
  if (bytes) XFree(bytes);
  return withPlainBlanks(text);
}

}  // namespace

void readClipboard(std::function<void(const std::string&)> receive) {
  if (ask())
    receiver = std::move(receive);
  else
    receive(clipboardNow());
}

void hearClipboard(const SDL_Event& event) {
  if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11) return;
  const XEvent& system = event.syswm.msg->msg.x11.event;
  if (system.type != SelectionNotify) return;
  const XSelectionEvent& answer = system.xselection;
  // Answers in another property belong to other requests. None means that the owner refused, and
  // the receiver gets an empty text.
  if (answer.property != None && answer.property != answerIn(answer.display)) return;
  SDL_EventState(SDL_SYSWMEVENT, SDL_DISABLE);
  // The receiver is emptied before it is called, so it may itself start another read.
  if (receiver) std::exchange(receiver, nullptr)(textOf(answer));
}

#else

void readClipboard(std::function<void(const std::string&)> receive) { receive(clipboardNow()); }
void hearClipboard(const SDL_Event&) {}

#endif

}  // namespace qn
