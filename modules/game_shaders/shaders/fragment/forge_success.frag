// Light runs over the finished piece from below.
vec4 paint() {
  vec4 color = picture();
  float height = (part.w - texel.y) / (part.w - part.y);
  float shine = smoothstep(0.22, 0.0, abs(fract(time * 0.6) * 1.5 - 0.25 - height));
  return vec4(color.rgb * 1.08 + vec3(1.0, 0.85, 0.45) * shine * 0.6, color.a);
}
