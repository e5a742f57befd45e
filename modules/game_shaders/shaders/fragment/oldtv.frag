// Lines, a little noise, and corners that the tube does not reach.
float chance(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }
vec4 paint() {
  vec2 at = (texel - part.xy) / (part.zw - part.xy);
  float jump = (chance(vec2(floor(at.y * 90.0), floor(time * 14.0))) - 0.5) * (part.w - part.y) / 500.0;
  vec4 color = pictureAt(texel + vec2(jump, 0.0));
  float light = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  float lines = 0.88 + 0.12 * sin(at.y * 700.0);
  float grain = 0.94 + 0.12 * chance(floor(at * 400.0) + floor(time * 20.0));
  vec2 corner = at * (1.0 - at.yx);
  float tube = clamp(pow(corner.x * corner.y * 20.0, 0.2), 0.0, 1.0);
  return vec4(mix(color.rgb, vec3(light), 0.55) * lines * grain * tube, color.a);
}
