// Flakes in three distances; the wind changes.
vec4 paint() {
  vec4 color = picture();
  vec2 at = (texel - part.xy) / (part.w - part.y);
  float snow = 0.0;
  for (float far = 1.0; far < 4.0; ++far) {
    vec2 wind = vec2(sin(time * 0.4 + far) * 0.05 + far * 0.31, -time * 0.16 / far);
    snow += texture(extra0, at * (0.6 + far * 0.5) + wind).r / far;
  }
  return vec4(mix(color.rgb, vec3(0.96, 0.98, 1.0), min(snow, 1.0) * 0.9), color.a);
}
