/// <reference types="vite/client" />

interface ImportMetaEnv {
  /**
   * By default, Vite gives client code just the variables that start with VITE_, and a build
   * writes their values into the code, so a changed value needs a new build. The type isn't
   * checked: an unset variable is undefined at run time.
   */
  readonly VITE_API_ROOT: string
  readonly VITE_API_ELEME: string
  readonly VITE_API_GOODS: string
  readonly VITE_API_STOCK: string
  readonly VITE_API_IM: string
  readonly VITE_API_PICK: string
  readonly VITE_API_MAKE: string
  readonly VITE_API_UPLOAD: string
  readonly VITE_API_INSURE: string
  readonly VITE_API_CS: string
  readonly VITE_STATIC_ROOT: string
  readonly VITE_SITE_URL: string
  readonly VITE_SITE_DOMAIN: string
  readonly VITE_OWN_HOSTS: string
  readonly VITE_PUSH_STREAM: string
  readonly VITE_MAKE_APP_KEY: string
  readonly VITE_MAKE_SIGN_KEY: string
  readonly VITE_DEFAULT_CID: string
  readonly VITE_TEST_MERCHANT_ID: string
  readonly VITE_TEST_MERCHANT_IDS: string
  readonly VITE_TEST_ACCOUNT_IDS: string
  readonly VITE_APP_VERSION_CODE: string
  readonly VITE_APP_PACKAGE_ID: string
  readonly VITE_APP_STORE_ID: string
  readonly VITE_SERVICE_PHONE: string
  readonly VITE_VELMORA_MAP_HOST: string
  readonly VITE_GUANJIA_PRINTER_KEY: string
  /**
   * Arrives as text like the rest, so "false" and "0" both count as true in a condition.
   */
  readonly VITE_TELEMETRY: string
}
