// Air that trembles over hot ground.
vec4 paint() {
  vec2 at = (texel - part.xy) / (part.w - part.y);
  float tremble = sin(at.y * 60.0 - time * 7.0) + sin(at.y * 37.0 - time * 4.0 + at.x * 8.0);
  return pictureAt(texel + vec2(tremble * (part.w - part.y) / 700.0, 0.0));
}
