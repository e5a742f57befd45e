/*
 * Builds the whole chat as one object and wires it by handing the earlier parts to the
 * constructors of the later ones. The tabs come first, since all the other parts but the filter
 * and its window take them.
 */
#pragma once

#include "modules/game_console/channels.h"
#include "modules/game_console/filter_window.h"
#include "modules/game_console/floating_chat.h"
#include "modules/game_console/incoming_talk.h"
#include "modules/game_console/outgoing_talk.h"
#include "modules/game_console/read_only_half.h"
#include "modules/game_console/reports.h"

namespace qn::game_console {

/// The parts of the console. Each depends only on those above it.
struct Chat {
  Chat(Object* owner, Widget& panel)
      : tabs(owner, panel),
        input(owner, panel, tabs),
        sending(tabs, input),
        hearing(owner, tabs, filter),
        floating(owner, panel, tabs),
        channels(owner, tabs, input, floating),
        reports(owner, tabs, channels),
        filterWindow(owner, filter),
        readOnly(owner, panel, tabs) {}

  ChatTabs tabs;
  ChatInput input;
  // Has no entry in the initializer list, but must stand above hearing and filterWindow, which are
  // handed it: members are built in the order declared here.
  TalkFilter filter;
  OutgoingTalk sending;
  IncomingTalk hearing;
  FloatingChat floating;
  Channels channels;
  Reports reports;
  FilterWindow filterWindow;
  ReadOnlyHalf readOnly;
};

}  // namespace qn::game_console
