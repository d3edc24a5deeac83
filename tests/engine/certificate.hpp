#pragma once
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <string>

// For 127.0.0.1, signed by itself.
inline void MakeCertificate(const std::string& file) {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* card = X509_new();
  X509_set_version(card, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(card), 1);
  X509_gmtime_adj(X509_getm_notBefore(card), -86400);
  X509_gmtime_adj(X509_getm_notAfter(card), 86400);
  X509_NAME_add_entry_by_txt(X509_get_subject_name(card), "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
  X509_set_issuer_name(card, X509_get_subject_name(card));
  X509_set_pubkey(card, key);
  auto* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
  X509_add_ext(card, names, -1);
  X509_sign(card, key, EVP_sha256());
  FILE* out = fopen(file.c_str(), "w");
  PEM_write_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr);
  PEM_write_X509(out, card);
  fclose(out);
  X509_EXTENSION_free(names), X509_free(card), EVP_PKEY_free(key);
}
