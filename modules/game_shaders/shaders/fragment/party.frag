// All colours of the rainbow run through the picture.
vec4 paint() {
  vec4 color = picture();
  vec2 at = (texel - part.xy) / (part.w - part.y);
  vec3 light = 0.5 + 0.5 * cos(6.2832 * (time * 0.5 + at.x * 0.6 + at.y * 0.6 + vec3(0.0, 0.33, 0.67)));
  return vec4(mix(color.rgb, (color.rgb * 0.5 + 0.35) * light * 1.4, 0.6), color.a);
}
