// Two banks of fog that drift past each other.
vec4 paint() {
  vec4 color = picture();
  vec2 at = (texel - part.xy) / (part.w - part.y);
  float near = texture(extra0, at * 0.9 + time * vec2(0.016, 0.004)).r;
  float far = texture(extra0, at * 0.5 - time * vec2(0.007, -0.003)).r;
  return vec4(mix(color.rgb, vec3(0.80, 0.83, 0.86), (near * 0.5 + far * 0.5) * 0.6), color.a);
}
