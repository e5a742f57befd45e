// Slanting drops in three distances, the nearer the larger and faster.
float chance(vec2 at) { return fract(sin(dot(at, vec2(127.1, 311.7))) * 43758.5453); }
vec4 paint() {
  vec4 color = picture();
  vec2 at = (texel - part.xy) / (part.w - part.y);
  float rain = 0.0;
  for (float far = 1.0; far < 4.0; ++far) {
    vec2 drop = vec2((at.x + at.y * 0.12) * 28.0 * far, at.y * 2.2 * far);
    float column = floor(drop.x);
    drop.y -= time * (3.6 + chance(vec2(column, far)) * 1.4) + chance(vec2(far, column)) * 9.0;
    float tail = fract(drop.y) * step(0.55, chance(vec2(column, floor(drop.y))));
    rain += smoothstep(0.10, 0.0, abs(fract(drop.x) - 0.5)) * smoothstep(0.62, 1.0, tail) / far;
  }
  return vec4(color.rgb * 0.86 + vec3(0.62, 0.70, 0.80) * rain * 0.45, color.a);
}
