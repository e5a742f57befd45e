// The picture beats like a heart.
vec4 paint() {
  vec2 middle = (part.xy + part.zw) * 0.5;
  float beat = pow(abs(sin(time * 2.4)), 6.0);
  vec4 color = pictureAt(middle + (texel - middle) * (1.0 - 0.025 * beat));
  return vec4(color.rgb * (1.0 + 0.10 * beat), color.a);
}
