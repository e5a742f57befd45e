// Air that trembles over hot ground; a figure quivers like jelly.
vec4 paint() {
  vec2 at = texel - part.xy;
  float tremble = sin(at.y * 0.12 - time * 7.0) + sin(at.y * 0.075 - time * 4.0 + at.x * 0.016);
  return pictureAt(texel + vec2(tremble * max((part.w - part.y) / 700.0, 1.0), 0.0));
}
