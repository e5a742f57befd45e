// Small parts of the picture sparkle; those of a figure also come and go.
float chance(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }
vec4 paint() {
  vec4 color = picture();
  float height = part.w - part.y;
  float spark = chance(floor((texel - part.xy) / max(height / 200.0, 1.0)) + floor(time * 9.0) * 7.0);
  bool isFigure = height < 150.0;
  return vec4(color.rgb * (0.8 + 0.4 * spark), color.a * (isFigure ? step(0.25, spark) : 1.0));
}
