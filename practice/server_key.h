#pragma once

namespace qn::practice {

/// What logins to the practice world are encrypted for, unless its folder holds a "key.pem". Everybody may know it: the
/// world is only reached from the machine on which it runs.
inline constexpr const char* kServerKey = R"(-----BEGIN RSA PRIVATE KEY-----
MIICXQIBAAKBgQDDJ/tesfnAKHIpT8allQjYZHfvOaQRClUdlHqvkSRhUkdWV9gD
e/hhfmkJpZeuhJoKl72XRdYlaxbQrD+k/9LI3Zm42qvBPyV5Lae12PhixTEWYQxB
P4RiRQCk+gPvPo0Hk19g/iXK+AbwPvk2osQ1H0m/r0VG9TTPT7zzhhHgXwIDAQAB
AoGAI24MysJQ7zvojet3yvPlqTOEOqAiUx2nGjmslFcrXafMX7aO9wL4sup6M1Am
234jYSzvNJlvKVfpynSbEV+IarHlaouS7JjFm5XWwINpgY5/AnSEmkwKU9NNgNnf
MIk/iPKLAvENLnifTVGGKcYZapZlrAfZnhJF59h9uKfFkSECQQDpJa0ehnVXKzNI
cIggc1MtncHyoOf/j63cVSw/70v/40tInazhqlrNWEOYTuUK+5PMyqea5fEQGTXp
36/OH/e5AkEA1kkA/6HJIxmMyB5MWzmarEMNyD+RLZxRqElEq8sAGXA9bkJhs+kj
W6h6oSsWPtpjRgLvrrG+jV16tQ2mv0F01wJBAOOYC++IgnOdkGpesAQ9kC0vm20m
9lLcB3TXEGM5To91asBwa5u/mPRr/VBpc93MyPNZwVPMtA5rDd5Ipm4pdsECQH1b
OdVSDPuWn9AWQW8AlOZ/V5m07jYzg2WibyTc3dMD4TwWY1e/ZGrjddHBBgOA+KBl
aVfWLXY/oGA4ezrZjQMCQQDIBaETx4cP42Ze5QJVPrOxqTUlpHhGY+ObYQF8VDvY
c823Eh4rTQN/bC1mbF0yeCpeUbn7gkgaN6Ipnu1Fc6y6
-----END RSA PRIVATE KEY-----
)";

}  // namespace qn::practice
