// The functions of SDL_mixer that the client calls. Its library brings some thirty others, so it is loaded by the first
// of these calls, on the sound's own thread, and does not delay the window.

#include <SDL_mixer.h>
#include <dlfcn.h>

namespace {

void* library() {
  // Set once, by the first call, and a failure is kept as well, so a missing library is not looked
  // for again. RTLD_NOW makes an unresolved function fail here and not in the middle of a later
  // call. The library is never closed, which keeps the pointers found in it valid.
  static void* const loaded = ::dlopen("libSDL2_mixer-2.0.so.0", RTLD_NOW | RTLD_LOCAL);
  return loaded;
}

/// Without the library, one that does nothing.
template <class Result, class... Given>
auto function(const char* name, Result (*)(Given...)) {
  // The search goes through the library's own handle; a global one could find the function of the
  // same name below, which would then call itself.
  void* found = library() ? ::dlsym(library(), name) : nullptr;
  // The substitute returns zero, a null pointer or nothing, depending on the result type. It
  // captures nothing, so it converts to the same kind of function pointer.
  return found ? reinterpret_cast<Result (*)(Given...)>(found) : [](Given...) { return Result(); };
}

}  // namespace

// The macro ends without a semicolon so that the arguments written after it complete the call. The
// address of the name gives only the type; the pointer called comes from the lookup, made once in
// each function. As these are two statements, an if before them needs braces.
#define FORWARD(name)                               \
  static const auto known = function(#name, &name); \
  return known

int Mix_AllocateChannels(int numchans) { FORWARD(Mix_AllocateChannels)(numchans); }
void Mix_ChannelFinished(void (*ended)(int)) { FORWARD(Mix_ChannelFinished)(ended); }
void Mix_CloseAudio() { FORWARD(Mix_CloseAudio)(); }
int Mix_FadeInChannel(int channel, Mix_Chunk* chunk, int loops, int ms) {
  FORWARD(Mix_FadeInChannel)(channel, chunk, loops, ms);
}
int Mix_FadeInMusic(Mix_Music* music, int loops, int ms) { FORWARD(Mix_FadeInMusic)(music, loops, ms); }
int Mix_FadeOutChannel(int which, int ms) { FORWARD(Mix_FadeOutChannel)(which, ms); }
int Mix_FadeOutMusic(int ms) { FORWARD(Mix_FadeOutMusic)(ms); }
// Without the library this is the zero of the enumeration, MIX_NO_FADING.
Mix_Fading Mix_FadingChannel(int which) { FORWARD(Mix_FadingChannel)(which); }
void Mix_FreeChunk(Mix_Chunk* chunk) { FORWARD(Mix_FreeChunk)(chunk); }
void Mix_FreeMusic(Mix_Music* music) { FORWARD(Mix_FreeMusic)(music); }
Mix_Chunk* Mix_GetChunk(int channel) { FORWARD(Mix_GetChunk)(channel); }
int Mix_GroupAvailable(int tag) { FORWARD(Mix_GroupAvailable)(tag); }
int Mix_HaltChannel(int channel) { FORWARD(Mix_HaltChannel)(channel); }
int Mix_HaltMusic() { FORWARD(Mix_HaltMusic)(); }
void Mix_HookMusicFinished(void (*ended)()) { FORWARD(Mix_HookMusicFinished)(ended); }
Mix_Music* Mix_LoadMUS_RW(SDL_RWops* src, int freesrc) { FORWARD(Mix_LoadMUS_RW)(src, freesrc); }
Mix_Chunk* Mix_LoadWAV_RW(SDL_RWops* src, int freesrc) { FORWARD(Mix_LoadWAV_RW)(src, freesrc); }
int Mix_OpenAudioDevice(int frequency, Uint16 format, int channels, int chunksize, const char* device,
                        int allowed_changes) {
  // The substitute's 0 would mean success here, so a missing library has to be reported before the
  // call. SDL_SetError keeps the message for SDL_GetError and returns -1.
  if (!library()) return SDL_SetError("SDL2_mixer is not installed");
  FORWARD(Mix_OpenAudioDevice)(frequency, format, channels, chunksize, device, allowed_changes);
}
void Mix_PauseMusic() { FORWARD(Mix_PauseMusic)(); }
int Mix_Playing(int channel) { FORWARD(Mix_Playing)(channel); }
// Without the library the answer is 0, that nothing plays.
int Mix_PlayingMusic() { FORWARD(Mix_PlayingMusic)(); }
int Mix_RegisterEffect(int chan, Mix_EffectFunc_t f, Mix_EffectDone_t d, void* arg) {
  FORWARD(Mix_RegisterEffect)(chan, f, d, arg);
}
void Mix_ResumeMusic() { FORWARD(Mix_ResumeMusic)(); }
int Mix_SetPanning(int channel, Uint8 left, Uint8 right) { FORWARD(Mix_SetPanning)(channel, left, right); }
void Mix_SetPostMix(void (*mix)(void*, Uint8*, int), void* with) { FORWARD(Mix_SetPostMix)(mix, with); }
int Mix_UnregisterEffect(int channel, Mix_EffectFunc_t f) { FORWARD(Mix_UnregisterEffect)(channel, f); }
int Mix_VolumeMusic(int volume) { FORWARD(Mix_VolumeMusic)(volume); }
