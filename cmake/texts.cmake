# The list of the texts that need translation, gathered from the sources (see tools/texts/README.md), and its tests.

function(texts_list target)
  set(tools ${PROJECT_SOURCE_DIR}/tools/texts)
  set(list ${PROJECT_BINARY_DIR}/needed_translations.cpp)
  add_custom_command(OUTPUT ${list} DEPFILE ${list}.d DEPENDS ${tools}/texts.py ${tools}/sources.py
    COMMAND /usr/bin/python3 ${tools}/texts.py list ${list} VERBATIM COMMENT "Gathering the texts")
  target_sources(${target} PRIVATE ${list})

  test_entry(tools/texts /usr/bin/python3 -B ${tools}/texts_test.py)
  test_entry(data/locales /usr/bin/python3 ${tools}/texts.py check)
endfunction()
