// biome-ignore-all format: written by describeMessages, one line per field
/** The fields of the protocol's messages by message name, as they are decoded. */
export interface Messages {
  /**
   * DeviceState builds this in getInitializeMessage: it stays empty while no features are known,
   * and otherwise carries derive_cardano and at most one of the other two fields, depending on
   * whether the firmware has passphrase sessions.
   */
  Initialize: {
    /**
     * Comes from the internal state of the current instance. With instance 1 selected and a
     * session stored for instance 0 alone, the message goes out without it.
     */
    session_id: string | null;
    /**
     * Set to true for firmware with the legacy passphrase when the empty passphrase is wanted and
     * major_version isn't 1; in other cases the field is left out.
     */
    _skip_passphrase: boolean | null;
    derive_cardano: boolean | null;
  };
  Ping: {
    message: string | null;
    button_protection: boolean | null;
  };
  Success: {
    message: string | null;
  };
  Failure: {
    /**
     * An optional enum may be missing as a key, whereas an optional scalar such as message below
     * is null, so the two need different checks for absence.
     */
    code?: 'Failure_UnexpectedMessage' | 'Failure_ButtonExpected' | 'Failure_DataError' | 'Failure_ActionCancelled' | 'Failure_PinExpected' | 'Failure_PinCancelled' | 'Failure_PinInvalid' | 'Failure_InvalidSignature' | 'Failure_ProcessError' | 'Failure_NotEnoughFunds' | 'Failure_NotInitialized' | 'Failure_PinMismatch' | 'Failure_WipeCodeMismatch' | 'Failure_InvalidSession' | 'Failure_FirmwareError';
    message: string | null;
  };
  ChangePin: {
    remove: boolean | null;
  };
  /**
   * A message without fields becomes Record<string, never>, and Input keeps that type, so only an
   * empty object can be sent for it.
   */
  WipeDevice: Record<string, never>;
  FirmwareErase: {
    length: number | null;
  };
  FirmwareUpload: {
    /**
     * A string once decoded, but MessageInput also takes a Uint8Array here, as it does for other
     * plain string fields.
     */
    payload: string;
    hash: string | null;
  };
  FirmwareRequest: {
    offset: number | null;
    length: number | null;
  };
  GetEntropy: {
    size: number;
  };
  Entropy: {
    entropy: string;
  };
  GetPublicKey: {
    /**
     * A BIP 32 path with one number per level, where a hardened level adds 2147483648: m/44'/0'/0'
     * is [2147483692, 2147483648, 2147483648]. A repeated field is decoded as an array, while
     * MessageInput lets the sender leave it out.
     */
    address_n: number[];
    ecdsa_curve_name: string | null;
    show_display: boolean | null;
    coin_name: string | null;
    /**
     * MessageInput takes either one of these names or the enum's number, and also null or no key
     * at all.
     */
    script_type?: 'SPENDADDRESS' | 'SPENDMULTISIG' | 'EXTERNAL' | 'SPENDWITNESS' | 'SPENDP2SHWITNESS' | 'SPENDTAPROOT';
    ignore_xpub_magic: boolean | null;
  };
  PublicKey: {
    /**
     * HDNodeType stands at the root of the schema, so it is referred to by name here instead of
     * being written out.
     */
    node: Messages['HDNodeType'];
    xpub: string;
    root_fingerprint: number | null;
  };
  LoadDevice: {
    mnemonics: string[];
    pin: string | null;
    passphrase_protection: boolean | null;
    language: string | null;
    label: string | null;
    skip_checksum: boolean | null;
    u2f_counter: number | null;
    needs_backup: boolean | null;
    no_backup: boolean | null;
  };
  ResetDevice: {
    display_random: boolean | null;
    strength: number | null;
    passphrase_protection: boolean | null;
    pin_protection: boolean | null;
    language: string | null;
    label: string | null;
    u2f_counter: number | null;
    skip_backup: boolean | null;
    no_backup: boolean | null;
    backup_type?: 'Bip39' | 'Slip39_Basic' | 'Slip39_Advanced';
  };
  /**
   * Announces how many inputs and outputs there are without carrying them. TxRequest then names
   * the wanted part by request_type and request_index, and the TxAck messages have the room for
   * it.
   */
  SignTx: {
    outputs_count: number;
    inputs_count: number;
    coin_name: string | null;
    version: number | null;
    lock_time: number | null;
    expiry: number | null;
    overwintered: boolean | null;
    version_group_id: number | null;
    timestamp: number | null;
    branch_id: number | null;
    amount_unit?: 'BITCOIN' | 'MILLIBITCOIN' | 'MICROBITCOIN' | 'SATOSHI';
    decred_staking_ticket: boolean | null;
  };
  /**
   * This is the decoded form. updateFeatures turns it into the Features type of messageTypes.ts,
   * which differs in its capabilities, and fills several nulls on the way.
   */
  Features: {
    vendor: string | null;
    /**
     * Doubles as the model number: atLeast takes the entry at major_version - 1 from a list of
     * versions, so with ['1.9.0', '2.3.0'] a major version of 2 is compared with '2.3.0'. A value
     * of 1 is what isK1 tests for.
     */
    major_version: number;
    minor_version: number;
    patch_version: number;
    /**
     * Null counts as false. getMode looks at this before initialized and no_backup, so a device in
     * its bootloader is reported as 'bootloader' whatever those two say.
     */
    bootloader_mode: boolean | null;
    device_id: string | null;
    pin_protection: boolean | null;
    passphrase_protection: boolean | null;
    language: string | null;
    label: string | null;
    initialized: boolean | null;
    revision: string | null;
    bootloader_hash: string | null;
    imported: boolean | null;
    /**
     * updateFeatures stores true where this is null, so readers of the kept features find a
     * boolean.
     */
    unlocked: boolean | null;
    _passphrase_cached: boolean | null;
    firmware_present: boolean | null;
    needs_backup: boolean | null;
    flags: number | null;
    model: string | null;
    fw_major: number | null;
    fw_minor: number | null;
    fw_patch: number | null;
    fw_vendor: string | null;
    fw_vendor_keys: string | null;
    unfinished_backup: boolean | null;
    /**
     * True makes an initialized device 'seedless'. A null is replaced with the earlier value if
     * device_id is still the same, so locking the device doesn't change its mode.
     */
    no_backup: boolean | null;
    recovery_mode: boolean | null;
    /**
     * A repeated enum is typed by its numbers, not its names. parseCapabilities makes the list of
     * strings that the Features type of messageTypes.ts declares, so the two Features types can't
     * be exchanged.
     */
    capabilities: number[];
    backup_type?: 'Bip39' | 'Slip39_Basic' | 'Slip39_Advanced';
    sd_card_present: boolean | null;
    sd_protection: boolean | null;
    wipe_code_protection: boolean | null;
    /**
     * When this is null, updateFeatures carries over the earlier value, and recognizeWallet files
     * it under the current instance if the firmware has passphrase sessions.
     */
    session_id: string | null;
    passphrase_always_on_device: boolean | null;
    safety_checks?: 'Strict' | 'PromptAlways' | 'PromptTemporarily';
    auto_lock_delay_ms: number | null;
    display_rotation: number | null;
    experimental_features: boolean | null;
  };
  PinMatrixRequest: {
    type?: 'PinMatrixRequestType_Current' | 'PinMatrixRequestType_NewFirst' | 'PinMatrixRequestType_NewSecond' | 'PinMatrixRequestType_WipeCodeFirst' | 'PinMatrixRequestType_WipeCodeSecond';
  };
  PinMatrixAck: {
    pin: string;
  };
  Cancel: Record<string, never>;
  /**
   * One message can both ask for the next part, in details, and hand back finished pieces, in
   * serialized. Either may be missing, so a reader has to check both.
   */
  TxRequest: {
    request_type?: 'TXINPUT' | 'TXOUTPUT' | 'TXMETA' | 'TXFINISHED' | 'TXEXTRADATA' | 'TXORIGINPUT' | 'TXORIGOUTPUT';
    details?: {
      /**
       * An index of 0 is the first entry and null is no index, so compare with null instead of
       * testing for truth.
       */
      request_index: number | null;
      tx_hash: string | null;
      extra_data_len: number | null;
      extra_data_offset: number | null;
    };
    serialized?: {
      /**
       * As with request_index, 0 is a real index here: the signature of the first input would be
       * lost by a test for truth.
       */
      signature_index: number | null;
      signature: string | null;
      serialized_tx: string | null;
    };
  };
  /**
   * One loose shape for the various parts that a TxRequest can ask for. That is why most scalars
   * in tx may be null; the TxAckInput group further down has a narrower type for each kind of
   * part.
   */
  TxAck: {
    tx?: {
      version: number | null;
      /**
       * Written out in place because this type is nested in the schema. It resembles TxInput but
       * isn't the same: amount may be null here and is required there.
       */
      inputs: {
        address_n: number[];
        prev_hash: string;
        prev_index: number;
        script_sig: string | null;
        sequence: number | null;
        script_type?: 'SPENDADDRESS' | 'SPENDMULTISIG' | 'EXTERNAL' | 'SPENDWITNESS' | 'SPENDP2SHWITNESS' | 'SPENDTAPROOT';
        multisig?: Messages['MultisigRedeemScriptType'];
        /**
         * A 64-bit integer, hence number or string: above 9007199254740991 a JavaScript number
         * can't hold each integer exactly. Arithmetic on it has to deal with both forms first.
         */
        amount: number | string | null;
        decred_tree: number | null;
        witness: string | null;
        ownership_proof: string | null;
        commitment_data: string | null;
        orig_hash: string | null;
        orig_index: number | null;
        decred_staking_spend?: 'SSGen' | 'SSRTX';
        script_pubkey: string | null;
      }[];
      /**
       * These outputs have a finished script_pubkey, whereas the entries of outputs below describe
       * the destination by address or by address_n with a script_type.
       */
      bin_outputs: {
        amount: number | string;
        script_pubkey: string;
        decred_script_version: number | null;
      }[];
      lock_time: number | null;
      outputs: {
        address: string | null;
        address_n: number[];
        amount: number | string;
        script_type?: 'PAYTOADDRESS' | 'PAYTOSCRIPTHASH' | 'PAYTOMULTISIG' | 'PAYTOOPRETURN' | 'PAYTOWITNESS' | 'PAYTOP2SHWITNESS' | 'PAYTOTAPROOT';
        multisig?: Messages['MultisigRedeemScriptType'];
        op_return_data: string | null;
        orig_hash: string | null;
        orig_index: number | null;
      }[];
      /**
       * Spelt inputs_cnt here but inputs_count in SignTx and PrevTx, so an object made for one of
       * them doesn't fit the other.
       */
      inputs_cnt: number | null;
      outputs_cnt: number | null;
      extra_data: string | null;
      extra_data_len: number | null;
      expiry: number | null;
      overwintered: boolean | null;
      version_group_id: number | null;
      timestamp: number | null;
      branch_id: number | null;
    };
  };
  /**
   * The reply with the result is CipheredKeyValue, whose name differs from this one by two
   * letters.
   */
  CipherKeyValue: {
    address_n: number[];
    key: string;
    value: string;
    encrypt: boolean | null;
    ask_on_encrypt: boolean | null;
    ask_on_decrypt: boolean | null;
    iv: string | null;
  };
  LockDevice: Record<string, never>;
  /**
   * Each field is optional, so MessageInput accepts an object with just the settings to change.
   * False and 0 are values of their own and differ from leaving the field out.
   */
  ApplySettings: {
    language: string | null;
    label: string | null;
    use_passphrase: boolean | null;
    homescreen: string | null;
    _passphrase_source: number | null;
    auto_lock_delay_ms: number | null;
    display_rotation: number | null;
    passphrase_always_on_device: boolean | null;
    safety_checks?: 'Strict' | 'PromptAlways' | 'PromptTemporarily';
    experimental_features: boolean | null;
  };
  /**
   * The BUTTON event of DeviceState passes on an object of the same two fields, where pages may be
   * null or missing.
   */
  ButtonRequest: {
    code?: 'ButtonRequest_Other' | 'ButtonRequest_FeeOverThreshold' | 'ButtonRequest_ConfirmOutput' | 'ButtonRequest_ResetDevice' | 'ButtonRequest_ConfirmWord' | 'ButtonRequest_WipeDevice' | 'ButtonRequest_ProtectCall' | 'ButtonRequest_SignTx' | 'ButtonRequest_FirmwareCheck' | 'ButtonRequest_Address' | 'ButtonRequest_PublicKey' | 'ButtonRequest_MnemonicWordCount' | 'ButtonRequest_MnemonicInput' | '_Deprecated_ButtonRequest_PassphraseType' | 'ButtonRequest_UnknownDerivationPath' | 'ButtonRequest_RecoveryHomepage' | 'ButtonRequest_Success' | 'ButtonRequest_Warning' | 'ButtonRequest_PassphraseEntry' | 'ButtonRequest_PinEntry';
    pages: number | null;
  };
  ButtonAck: Record<string, never>;
  ApplyFlags: {
    flags: number;
  };
  GetAddress: {
    address_n: number[];
    coin_name: string | null;
    show_display: boolean | null;
    multisig?: Messages['MultisigRedeemScriptType'];
    script_type?: 'SPENDADDRESS' | 'SPENDMULTISIG' | 'EXTERNAL' | 'SPENDWITNESS' | 'SPENDP2SHWITNESS' | 'SPENDTAPROOT';
    ignore_xpub_magic: boolean | null;
  };
  Address: {
    address: string;
  };
  SelfTest: Record<string, never>;
  BackupDevice: Record<string, never>;
  EntropyRequest: Record<string, never>;
  EntropyAck: {
    entropy: string;
  };
  SignMessage: {
    address_n: number[];
    message: string;
    coin_name: string | null;
    script_type?: 'SPENDADDRESS' | 'SPENDMULTISIG' | 'EXTERNAL' | 'SPENDWITNESS' | 'SPENDP2SHWITNESS' | 'SPENDTAPROOT';
    no_script_type: boolean | null;
  };
  /**
   * Takes an address instead of a path, because checking a signature needs no key of the device.
   * MessageSignature supplies address and signature; the message has to be added.
   */
  VerifyMessage: {
    address: string;
    signature: string;
    message: string;
    coin_name: string | null;
  };
  MessageSignature: {
    address: string;
    signature: string;
  };
  PassphraseRequest: {
    _on_device: boolean | null;
  };
  PassphraseAck: {
    /**
     * An empty string is a passphrase too, the one of the standard wallet, and differs from null,
     * so don't test this for truth.
     */
    passphrase: string | null;
    _state: string | null;
    on_device: boolean | null;
  };
  GetOwnershipId: Record<string, never>;
  OwnershipId: Record<string, never>;
  RecoveryDevice: {
    word_count: number | null;
    passphrase_protection: boolean | null;
    pin_protection: boolean | null;
    language: string | null;
    label: string | null;
    enforce_wordlist: boolean | null;
    type?: 'RecoveryDeviceType_ScrambledWords' | 'RecoveryDeviceType_Matrix';
    u2f_counter: number | null;
    dry_run: boolean | null;
  };
  /**
   * Asks for one word, and WordAck has room for exactly one, so the exchange repeats for each
   * word.
   */
  WordRequest: {
    type: 'WordRequestType_Plain' | 'WordRequestType_Matrix9' | 'WordRequestType_Matrix6';
  };
  WordAck: {
    word: string;
  };
  CipheredKeyValue: {
    value: string;
  };
  GetOwnershipProof: Record<string, never>;
  OwnershipProof: Record<string, never>;
  AuthorizeCoinJoin: Record<string, never>;
  SignIdentity: {
    identity: Messages['IdentityType'];
    challenge_hidden: string | null;
    challenge_visual: string | null;
    ecdsa_curve_name: string | null;
  };
  /**
   * The public key and the signature are there in each reply, but the address may be null.
   */
  SignedIdentity: {
    address: string | null;
    public_key: string;
    signature: string;
  };
  GetFeatures: Record<string, never>;
  EthereumGetAddress: {
    address_n: number[];
    show_display: boolean | null;
  };
  /**
   * Both forms of the address may be null, so a reader has to be ready for a reply that fills just
   * one of them.
   */
  EthereumAddress: {
    _old_address: string | null;
    address: string | null;
  };
  /**
   * Gas prices and values are strings because Ethereum counts in wei: one ether is
   * 1000000000000000000 wei, far above what a JavaScript number holds exactly.
   */
  EthereumSignTx: {
    address_n: number[];
    chain_id: number | string;
    nonce: string | null;
    gas_price: string;
    gas_limit: string;
    /**
     * In Ethereum a transaction without a recipient creates a contract, so null has a meaning here
     * and isn't just a gap.
     */
    to: string | null;
    value: string | null;
    /**
     * The length covers the whole data, while data_initial_chunk has room for the beginning.
     * EthereumTxRequest asks for more by its own data_length, and EthereumTxAck brings it as
     * data_chunk.
     */
    data_length: number | null;
    data_initial_chunk: string | null;
    tx_type: number | null;
  };
  /**
   * Serves both as a request for more data and as the final reply with the signature, which is why
   * each field may be null.
   */
  EthereumTxRequest: {
    data_length: number | null;
    /**
     * Where v holds just the parity, 0 is a valid value, so the presence of a signature has to be
     * tested against null.
     */
    signature_v: number | null;
    signature_r: string | null;
    signature_s: string | null;
  };
  EthereumTxAck: {
    data_chunk: string;
  };
  GetECDHSessionKey: Record<string, never>;
  ECDHSessionKey: Record<string, never>;
  SetU2FCounter: Record<string, never>;
  EthereumSignMessage: {
    address_n: number[];
    message: string;
  };
  EthereumVerifyMessage: {
    signature: string;
    message: string;
    address: string;
  };
  EthereumMessageSignature: {
    signature: string;
    address: string;
  };
  NEMGetAddress: {
    address_n: number[];
    network: number | null;
    show_display: boolean | null;
  };
  NEMAddress: {
    address: string;
  };
  /**
   * The common part is in transaction, and the kind of operation shows in which of the optional
   * objects is present. The type itself doesn't stop a caller from giving several or none.
   */
  NEMSignTx: {
    transaction: {
      address_n: number[];
      network: number | null;
      timestamp: number;
      fee: number | string;
      deadline: number;
      signer: string | null;
    };
    /**
     * The same fields as transaction: a nested type is written out at each place that uses it.
     */
    multisig?: {
      address_n: number[];
      network: number | null;
      timestamp: number;
      fee: number | string;
      deadline: number;
      signer: string | null;
    };
    cosigning: boolean | null;
    transfer?: {
      recipient: string;
      amount: number | string;
      payload: string | null;
      public_key: string | null;
      mosaics: {
        namespace: string;
        mosaic: string;
        quantity: number | string;
      }[];
    };
    importance_transfer?: {
      mode: 'ImportanceTransfer_Activate' | 'ImportanceTransfer_Deactivate';
      public_key: string;
    };
    aggregate_modification?: {
      modifications: {
        type: 'CosignatoryModification_Add' | 'CosignatoryModification_Delete';
        public_key: string;
      }[];
      /**
       * In NEM this is added to the number of signatures needed, so a negative value lowers it and
       * null leaves it alone.
       */
      relative_change: number | null;
    };
    provision_namespace?: {
      namespace: string;
      parent: string | null;
      sink: string;
      fee: number | string;
    };
    mosaic_creation?: {
      definition: {
        namespace: string;
        mosaic: string;
        description: string;
        /**
         * The levy is spread over this field, levy_address, levy_namespace, levy_mosaic and fee.
         * The type doesn't tie them together, so the caller has to fill them consistently.
         */
        levy?: 'MosaicLevy_Absolute' | 'MosaicLevy_Percentile';
        fee: number | string | null;
        levy_address: string | null;
        levy_namespace: string | null;
        levy_mosaic: string | null;
        divisibility: number | null;
        supply: number | string | null;
        mutable_supply: boolean | null;
        transferable: boolean | null;
      };
      sink: string;
      fee: number | string;
    };
    supply_change?: {
      namespace: string;
      mosaic: string;
      /**
       * The direction is given here, so delta needs no sign.
       */
      type: 'SupplyChange_Increase' | 'SupplyChange_Decrease';
      delta: number | string;
    };
  };
  NEMSignedTx: {
    data: string;
    signature: string;
  };
  CosiCommit: Record<string, never>;
  CosiCommitment: Record<string, never>;
  CosiSign: Record<string, never>;
  CosiSignature: Record<string, never>;
  NEMDecryptMessage: Record<string, never>;
  NEMDecryptedMessage: Record<string, never>;
  Deprecated_PassphraseStateRequest: {
    state: string | null;
  };
  Deprecated_PassphraseStateAck: Record<string, never>;
  SdProtect: Record<string, never>;
  GetNextU2FCounter: Record<string, never>;
  NextU2FCounter: Record<string, never>;
  ChangeWipeCode: Record<string, never>;
  EndSession: Record<string, never>;
  DoPreauthorized: Record<string, never>;
  PreauthorizedRequest: Record<string, never>;
  CancelAuthorization: Record<string, never>;
  RebootToBootloader: Record<string, never>;
  DebugLinkDecision: {
    yes_no: boolean | null;
    swipe?: 'UP' | 'DOWN' | 'LEFT' | 'RIGHT';
    input: string | null;
    x: number | null;
    y: number | null;
    wait: boolean | null;
    hold_ms: number | null;
  };
  DebugLinkGetState: {
    wait_word_list: boolean | null;
    wait_word_pos: boolean | null;
    wait_layout: boolean | null;
  };
  DebugLinkState: {
    layout: string | null;
    pin: string | null;
    matrix: string | null;
    mnemonic_secret: string | null;
    node?: Messages['HDNodeType'];
    passphrase_protection: boolean | null;
    reset_word: string | null;
    reset_entropy: string | null;
    recovery_fake_word: string | null;
    recovery_word_pos: number | null;
    reset_word_pos: number | null;
    mnemonic_type?: 'Bip39' | 'Slip39_Basic' | 'Slip39_Advanced';
    /**
     * A repeated field, so it is an empty array when there are no lines, while layout is null when
     * absent.
     */
    layout_lines: string[];
  };
  DebugLinkStop: Record<string, never>;
  DebugLinkLog: Record<string, never>;
  DebugLinkMemoryRead: Record<string, never>;
  DebugLinkMemory: Record<string, never>;
  DebugLinkMemoryWrite: Record<string, never>;
  DebugLinkFlashErase: Record<string, never>;
  TezosGetAddress: {
    address_n: number[];
    show_display: boolean | null;
  };
  TezosAddress: {
    address: string;
  };
  /**
   * The kinds of operation are separate optional objects with their own source, fee and counter.
   * Tezos expects the counter of an account to rise by one with each operation, so a reveal with
   * counter 10 goes with a transaction with counter 11.
   */
  TezosSignTx: {
    address_n: number[];
    branch: string;
    reveal?: {
      source: string;
      public_key: string;
      fee: number | string;
      counter: number | string;
      gas_limit: number | string;
      storage_limit: number | string;
    };
    transaction?: {
      source: string;
      /**
       * The tag is kept apart from the hash because Tezos has two kinds of account, and the hash
       * alone doesn't tell which one is meant.
       */
      destination: {
        tag: 'Implicit' | 'Originated';
        hash: string;
      };
      amount: number | string;
      counter: number | string;
      fee: number | string;
      gas_limit: number | string;
      storage_limit: number | string;
      parameters: string | null;
      parameters_manager?: {
        set_delegate: string | null;
        cancel_delegate: boolean | null;
        transfer?: {
          destination: {
            tag: 'Implicit' | 'Originated';
            hash: string;
          };
          amount: number | string;
        };
      };
    };
    origination?: {
      source: string;
      balance: number | string;
      fee: number | string;
      counter: number | string;
      gas_limit: number | string;
      storage_limit: number | string;
      script: string;
      delegate: string | null;
    };
    delegation?: {
      source: string;
      delegate: string;
      fee: number | string;
      counter: number | string;
      gas_limit: number | string;
      storage_limit: number | string;
    };
    /**
     * The schema has a type for this operation but no fields in it, so there is nothing to fill in
     * but an empty object.
     */
    proposal?: Record<string, never>;
    ballot?: Record<string, never>;
  };
  TezosSignedTx: {
    signature: string;
    sig_op_contents: string;
    operation_hash: string;
  };
  TezosGetPublicKey: {
    address_n: number[];
    show_display: boolean | null;
  };
  TezosPublicKey: {
    public_key: string;
  };
  /**
   * Holds the frame of the transaction without its operations. Those are messages of their own,
   * the ones ending in Op, and num_operations has to match how many follow.
   */
  StellarSignTx: {
    source_account: string;
    fee: number;
    sequence_number: number | string;
    timebounds_start: number;
    /**
     * In Stellar a bound of 0 means that there is no limit on that side. Both bounds are required,
     * so an open limit has to be given as 0 and can't be left out.
     */
    timebounds_end: number;
    /**
     * Selects which memo field counts: memo_text for 'TEXT', memo_id for 'ID', and memo_hash for
     * both 'HASH' and 'RETURN'. With 'NONE' the three can be null.
     */
    memo_type: 'NONE' | 'TEXT' | 'ID' | 'HASH' | 'RETURN';
    memo_text: string | null;
    memo_id: number | string | null;
    memo_hash: string | null;
    num_operations: number;
    address_n: number[];
    /**
     * Stellar hashes this into what is signed, so a signature made with the passphrase of one
     * network doesn't hold on another.
     */
    network_passphrase: string;
  };
  /**
   * Has no index, unlike TxRequest, so the sender has to keep count and send the operations in
   * their order.
   */
  StellarTxOpRequest: Record<string, never>;
  StellarGetAddress: {
    address_n: number[];
    show_display: boolean | null;
  };
  StellarAddress: {
    address: string;
  };
  StellarCreateAccountOp: {
    /**
     * In Stellar an operation without a source of its own acts for the source account of the
     * transaction; the same holds for the other operations below.
     */
    source_account: string | null;
    new_account: string;
    /**
     * Stellar counts in ten-millionths, so a balance of 2.5 lumens is 25000000.
     */
    starting_balance: number | string;
  };
  StellarPaymentOp: {
    source_account: string | null;
    destination_account: string;
    asset: Messages['StellarAsset'];
    amount: number | string;
  };
  /**
   * Here the amount that arrives is fixed and send_max limits what it may cost.
   * StellarPathPaymentStrictSendOp is the reverse: the amount sent is fixed and destination_min is
   * the least that may arrive.
   */
  StellarPathPaymentStrictReceiveOp: {
    source_account: string | null;
    send_asset: Messages['StellarAsset'];
    send_max: number | string;
    destination_account: string;
    destination_asset: Messages['StellarAsset'];
    destination_amount: number | string;
    /**
     * The assets in between, in the order of exchange. An empty list trades send_asset directly
     * for destination_asset.
     */
    paths: Messages['StellarAsset'][];
  };
  StellarManageSellOfferOp: {
    source_account: string | null;
    buying_asset: Messages['StellarAsset'];
    selling_asset: Messages['StellarAsset'];
    amount: number | string;
    /**
     * The price is the fraction price_n / price_d, which avoids rounding: 1.5 is given as 3 and 2.
     */
    price_n: number;
    price_d: number;
    /**
     * In Stellar 0 places a new offer, and another number changes or deletes the offer with that
     * id.
     */
    offer_id: number | string;
  };
  StellarCreatePassiveSellOfferOp: {
    source_account: string | null;
    buying_asset: Messages['StellarAsset'];
    selling_asset: Messages['StellarAsset'];
    amount: number | string;
    price_n: number;
    price_d: number;
  };
  /**
   * Each field is optional, since an operation changes just what it names. A 0 isn't the same as
   * null: a master_weight of 0 switches off the account's master key.
   */
  StellarSetOptionsOp: {
    source_account: string | null;
    clear_flags: number | null;
    set_flags: number | null;
    master_weight: number | null;
    low_threshold: number | null;
    medium_threshold: number | null;
    high_threshold: number | null;
    home_domain: string | null;
    inflation_destination_account: string | null;
    signer_type?: 'ACCOUNT' | 'PRE_AUTH' | 'HASH';
    signer_key: string | null;
    /**
     * Belongs to signer_key. A weight of 0 removes that signer from the account.
     */
    signer_weight: number | null;
  };
  StellarChangeTrustOp: {
    source_account: string | null;
    asset: Messages['StellarAsset'];
    /**
     * A limit of 0 removes the trust line in Stellar, so it must not be taken for a missing limit.
     */
    limit: number | string | null;
  };
  StellarAllowTrustOp: {
    source_account: string | null;
    trusted_account: string;
    asset_type: 'NATIVE' | 'ALPHANUM4' | 'ALPHANUM12';
    asset_code: string | null;
    is_authorized: boolean;
  };
  StellarAccountMergeOp: {
    source_account: string | null;
    destination_account: string;
  };
  StellarManageDataOp: {
    source_account: string | null;
    key: string;
    /**
     * In Stellar a data entry without a value is deleted, so null is an instruction here.
     */
    value: string | null;
  };
  StellarBumpSequenceOp: {
    source_account: string | null;
    bump_to: number | string;
  };
  StellarManageBuyOfferOp: {
    source_account: string | null;
    buying_asset: Messages['StellarAsset'];
    selling_asset: Messages['StellarAsset'];
    /**
     * In a buy offer the amount counts the asset that is bought, while in StellarManageSellOfferOp
     * it counts the one that is sold.
     */
    amount: number | string;
    price_n: number;
    price_d: number;
    offer_id: number | string;
  };
  StellarPathPaymentStrictSendOp: {
    source_account: string | null;
    send_asset: Messages['StellarAsset'];
    send_amount: number | string;
    destination_account: string;
    destination_asset: Messages['StellarAsset'];
    destination_min: number | string;
    paths: Messages['StellarAsset'][];
  };
  StellarSignedTx: {
    public_key: string;
    signature: string;
  };
  /**
   * Carries the whole transaction with its lists in one message. CardanoSignTxInit is the
   * counterpart that gives counts, with the entries in messages of their own.
   */
  CardanoSignTx: {
    inputs: {
      prev_hash: string;
      prev_index: number;
      address_n: number[];
    }[];
    outputs: {
      amount: number | string;
      /**
       * An output names its destination either by these parameters or by a finished address; both
       * are optional in the type, so it doesn't enforce that one is there.
       */
      address_parameters?: Messages['CardanoAddressParametersType'];
      address: string | null;
      token_bundle: {
        policy_id: string;
        tokens: {
          asset_name_bytes: string;
          amount: number | string;
        }[];
      }[];
    }[];
    fee: number | string;
    ttl: number | string | null;
    certificates: {
      /**
       * Decides which of the other fields matter: a delegation needs pool, and a pool registration
       * needs pool_parameters.
       */
      type: 'STAKE_REGISTRATION' | 'STAKE_DEREGISTRATION' | 'STAKE_DELEGATION' | 'STAKE_POOL_REGISTRATION';
      path: number[];
      pool: string | null;
      pool_parameters?: Messages['CardanoPoolParametersType'];
    }[];
    withdrawals: {
      path: number[];
      amount: number | string;
    }[];
    auxiliary_data?: {
      catalyst_registration_parameters?: Messages['CardanoCatalystRegistrationParametersType'];
    };
    validity_interval_start: number | string | null;
    protocol_magic: number;
    network_id: number;
  };
  CardanoGetPublicKey: {
    address_n: number[];
    show_display: boolean | null;
    /**
     * Required, so MessageInput makes the caller choose. The same path gives different keys under
     * different derivation types.
     */
    derivation_type: 'LEDGER' | 'ICARUS' | 'ICARUS_BRENIK';
  };
  CardanoPublicKey: {
    xpub: string;
    node: Messages['HDNodeType'];
  };
  CardanoGetAddress: {
    show_display: boolean | null;
    protocol_magic: number;
    network_id: number;
    address_parameters: Messages['CardanoAddressParametersType'];
    derivation_type: 'LEDGER' | 'ICARUS' | 'ICARUS_BRENIK';
  };
  CardanoAddress: {
    address: string;
  };
  CardanoSignedTx: {
    tx_hash: string;
    serialized_tx: string | null;
  };
  CardanoSignedTxChunk: {
    signed_tx_chunk: string;
  };
  CardanoSignedTxChunkAck: Record<string, never>;
  CardanoTxItemAck: Record<string, never>;
  /**
   * With 'NONE' there is no signature to expect, so catalyst_signature has to be checked for null
   * before use.
   */
  CardanoTxAuxiliaryDataSupplement: {
    type: 'NONE' | 'CATALYST_REGISTRATION_SIGNATURE';
    auxiliary_data_hash: string | null;
    catalyst_signature: string | null;
  };
  /**
   * Names one path, and CardanoTxWitnessResponse brings the signature for it. CardanoTxInput has
   * no path, unlike the inputs of CardanoSignTx, so this is where the paths come in.
   */
  CardanoTxWitnessRequest: {
    path: number[];
  };
  CardanoTxWitnessResponse: {
    type: 'BYRON_WITNESS' | 'SHELLEY_WITNESS';
    pub_key: string;
    signature: string;
    /**
     * Cardano needs the chain code to check a Byron witness and not for a Shelley one, hence the
     * null.
     */
    chain_code: string | null;
  };
  CardanoTxHostAck: Record<string, never>;
  CardanoTxBodyHash: {
    tx_hash: string;
  };
  CardanoSignTxFinished: Record<string, never>;
  /**
   * The counts tell how many entries of each kind follow, so they have to agree with the messages
   * sent afterwards.
   */
  CardanoSignTxInit: {
    signing_mode: 'ORDINARY_TRANSACTION' | 'POOL_REGISTRATION_AS_OWNER' | 'MULTISIG_TRANSACTION';
    protocol_magic: number;
    network_id: number;
    inputs_count: number;
    outputs_count: number;
    fee: number | string;
    ttl: number | string | null;
    certificates_count: number;
    withdrawals_count: number;
    has_auxiliary_data: boolean;
    validity_interval_start: number | string | null;
    witness_requests_count: number;
    minting_asset_groups_count: number;
    derivation_type: 'LEDGER' | 'ICARUS' | 'ICARUS_BRENIK';
  };
  CardanoTxInput: {
    prev_hash: string;
    prev_index: number;
  };
  /**
   * The counts nest: an output with two policies of one and three tokens has asset_groups_count 2,
   * then a group with tokens_count 1 and its token, then a group with tokens_count 3 and its three
   * tokens.
   */
  CardanoTxOutput: {
    amount: number | string;
    asset_groups_count: number;
    address_parameters?: Messages['CardanoAddressParametersType'];
    address: string | null;
  };
  CardanoAssetGroup: {
    policy_id: string;
    tokens_count: number;
  };
  /**
   * Serves outputs through amount and minting through mint_amount, so both may be null. In Cardano
   * a negative mint amount burns tokens.
   */
  CardanoToken: {
    asset_name_bytes: string;
    amount: number | string | null;
    mint_amount: number | string | null;
  };
  /**
   * The stake credential is either the key at path or the script in script_hash.
   */
  CardanoTxCertificate: {
    type: 'STAKE_REGISTRATION' | 'STAKE_DEREGISTRATION' | 'STAKE_DELEGATION' | 'STAKE_POOL_REGISTRATION';
    path: number[];
    script_hash: string | null;
    pool: string | null;
    pool_parameters?: Messages['CardanoPoolParametersType'];
  };
  CardanoTxWithdrawal: {
    path: number[];
    amount: number | string;
    script_hash: string | null;
  };
  CardanoTxAuxiliaryData: {
    hash: string | null;
    catalyst_registration_parameters?: Messages['CardanoCatalystRegistrationParametersType'];
  };
  /**
   * An owner is given by the hash of the staking key or by its path; the path suits an owner whose
   * key is on this device.
   */
  CardanoPoolOwner: {
    staking_key_hash: string | null;
    staking_key_path: number[];
  };
  CardanoPoolRelayParameters: {
    /**
     * Decides which fields count: the IP addresses and port for 'SINGLE_HOST_IP', host_name and
     * port for 'SINGLE_HOST_NAME', and host_name alone for 'MULTIPLE_HOST_NAME'.
     */
    type: 'SINGLE_HOST_IP' | 'SINGLE_HOST_NAME' | 'MULTIPLE_HOST_NAME';
    ipv4_address: string | null;
    ipv6_address: string | null;
    host_name: string | null;
    port: number | null;
  };
  CardanoGetNativeScriptHash: {
    script: Messages['CardanoNativeScript'];
    display_format: 'HIDE' | 'BECH32' | 'POLICY_ID';
    derivation_type: 'LEDGER' | 'ICARUS' | 'ICARUS_BRENIK';
  };
  CardanoNativeScriptHash: {
    script_hash: string;
  };
  CardanoTxMint: {
    asset_groups_count: number;
  };
  RippleGetAddress: {
    address_n: number[];
    show_display: boolean | null;
  };
  RippleAddress: {
    address: string;
  };
  RippleSignTx: {
    address_n: number[];
    /**
     * The ledger counts in drops, a million to one XRP, so a fee of 12 is 0.000012 XRP.
     */
    fee: number | string | null;
    flags: number | null;
    sequence: number | null;
    last_ledger_sequence: number | null;
    payment: {
      amount: number | string;
      destination: string;
      /**
       * A tag of 0 is valid and differs from having no tag, so compare with null before leaving it
       * out.
       */
      destination_tag: number | null;
    };
  };
  RippleSignedTx: {
    serialized_tx: string;
    signature: string;
  };
  EthereumGetPublicKey: {
    address_n: number[];
    show_display: boolean | null;
  };
  EthereumPublicKey: {
    node: Messages['HDNodeType'];
    xpub: string;
  };
  /**
   * Differs from EthereumSignTx in having two fee limits in place of gas_price, and in requiring
   * nonce, value and data_length, which may be null there.
   */
  EthereumSignTxEIP1559: {
    address_n: number[];
    nonce: string;
    max_gas_fee: string;
    max_priority_fee: string;
    gas_limit: string;
    to: string | null;
    value: string;
    data_length: number;
    data_initial_chunk: string | null;
    chain_id: number | string;
    /**
     * Each entry lists the storage slots of one contract. Without any, the decoded form is an
     * empty array and MessageInput lets the key be missing.
     */
    access_list: {
      address: string;
      storage_keys: string[];
    }[];
  };
  EthereumSignTypedData: Record<string, never>;
  EthereumTypedDataStructRequest: Record<string, never>;
  EthereumTypedDataStructAck: Record<string, never>;
  EthereumTypedDataValueRequest: Record<string, never>;
  EthereumTypedDataValueAck: Record<string, never>;
  EthereumTypedDataSignature: Record<string, never>;
  /**
   * The Monero messages are known by name but have no fields, so a Reply for one of them tells its
   * type and nothing more.
   */
  MoneroTransactionInitRequest: Record<string, never>;
  MoneroTransactionInitAck: Record<string, never>;
  MoneroTransactionSetInputRequest: Record<string, never>;
  MoneroTransactionSetInputAck: Record<string, never>;
  MoneroTransactionInputsPermutationRequest: Record<string, never>;
  MoneroTransactionInputsPermutationAck: Record<string, never>;
  MoneroTransactionInputViniRequest: Record<string, never>;
  MoneroTransactionInputViniAck: Record<string, never>;
  MoneroTransactionAllInputsSetRequest: Record<string, never>;
  MoneroTransactionAllInputsSetAck: Record<string, never>;
  MoneroTransactionSetOutputRequest: Record<string, never>;
  MoneroTransactionSetOutputAck: Record<string, never>;
  MoneroTransactionAllOutSetRequest: Record<string, never>;
  MoneroTransactionAllOutSetAck: Record<string, never>;
  MoneroTransactionSignInputRequest: Record<string, never>;
  MoneroTransactionSignInputAck: Record<string, never>;
  MoneroTransactionFinalRequest: Record<string, never>;
  MoneroTransactionFinalAck: Record<string, never>;
  MoneroKeyImageExportInitRequest: Record<string, never>;
  MoneroKeyImageExportInitAck: Record<string, never>;
  MoneroKeyImageSyncStepRequest: Record<string, never>;
  MoneroKeyImageSyncStepAck: Record<string, never>;
  MoneroKeyImageSyncFinalRequest: Record<string, never>;
  MoneroKeyImageSyncFinalAck: Record<string, never>;
  MoneroGetAddress: Record<string, never>;
  MoneroAddress: Record<string, never>;
  MoneroGetWatchKey: Record<string, never>;
  MoneroWatchKey: Record<string, never>;
  DebugMoneroDiagRequest: Record<string, never>;
  DebugMoneroDiagAck: Record<string, never>;
  MoneroGetTxKeyRequest: Record<string, never>;
  MoneroGetTxKeyAck: Record<string, never>;
  MoneroLiveRefreshStartRequest: Record<string, never>;
  MoneroLiveRefreshStartAck: Record<string, never>;
  MoneroLiveRefreshStepRequest: Record<string, never>;
  MoneroLiveRefreshStepAck: Record<string, never>;
  MoneroLiveRefreshFinalRequest: Record<string, never>;
  MoneroLiveRefreshFinalAck: Record<string, never>;
  EosGetPublicKey: {
    address_n: number[];
    show_display: boolean | null;
  };
  EosPublicKey: {
    wif_public_key: string;
    raw_public_key: string;
  };
  /**
   * Gives the number of actions without the actions. These go one by one in EosTxActionAck, so
   * num_actions has to match them.
   */
  EosSignTx: {
    address_n: number[];
    chain_id: string;
    header?: {
      expiration: number;
      /**
       * EOS keeps the low 16 bits of the block number here: block 65600 gives 64.
       */
      ref_block_num: number;
      ref_block_prefix: number;
      max_net_usage_words: number;
      max_cpu_usage_ms: number;
      delay_sec: number;
    };
    num_actions: number;
  };
  EosTxActionRequest: {
    data_size: number | null;
  };
  /**
   * The common part goes with each action, and one of the optional objects holds its details.
   * Actions that have no object of their own go in unknown.
   */
  EosTxActionAck: {
    common: {
      /**
       * EOS names are 64-bit integers and many exceed what a JavaScript number holds exactly, so
       * the string form is the one to use for them.
       */
      account: number | string;
      name: number | string;
      authorization: {
        actor: number | string;
        permission: number | string;
      }[];
    };
    transfer?: {
      sender: number | string;
      receiver: number | string;
      quantity: {
        /**
         * An integer in the smallest unit; the symbol packs the number of decimals into its lowest
         * byte and the letters above it. For EOS with 4 decimals the symbol is 1397703940, and 1.5
         * EOS has the amount 15000.
         */
        amount: number | string;
        symbol: number | string;
      };
      memo: string;
    };
    delegate?: {
      sender: number | string;
      receiver: number | string;
      net_quantity: {
        amount: number | string;
        symbol: number | string;
      };
      cpu_quantity: {
        amount: number | string;
        symbol: number | string;
      };
      transfer: boolean | null;
    };
    undelegate?: {
      sender: number | string;
      receiver: number | string;
      net_quantity: {
        amount: number | string;
        symbol: number | string;
      };
      cpu_quantity: {
        amount: number | string;
        symbol: number | string;
      };
    };
    buy_ram?: {
      payer: number | string;
      receiver: number | string;
      quantity: {
        amount: number | string;
        symbol: number | string;
      };
    };
    buy_ram_bytes?: {
      payer: number | string;
      receiver: number | string;
      /**
       * A plain number here, while bytes in sell_ram below may also be a string, since the two
       * have different widths in the schema.
       */
      bytes: number;
    };
    sell_ram?: {
      account: number | string;
      bytes: number | string;
    };
    vote_producer?: {
      voter: number | string;
      /**
       * In EOS a vote goes either to a proxy or to producers, so with a proxy the list of
       * producers stays empty.
       */
      proxy: number | string | null;
      producers: (number | string)[];
    };
    refund?: {
      owner: number | string;
    };
    update_auth?: {
      account: number | string;
      permission: number | string;
      parent: number | string;
      /**
       * An action is authorized when the weights that are present add up to the threshold: with
       * threshold 2 and three keys of weight 1, two signatures are enough.
       */
      auth: {
        threshold: number;
        keys: {
          weight: number;
          type: number;
          key: string;
        }[];
        accounts: {
          weight: number;
          account: {
            actor: number | string;
            permission: number | string;
          };
        }[];
        waits: {
          wait_sec: number;
          weight: number;
        }[];
      };
    };
    delete_auth?: {
      account: number | string;
      permission: number | string;
    };
    link_auth?: {
      account: number | string;
      code: number | string;
      type: number | string;
      requirement: number | string;
    };
    unlink_auth?: {
      account: number | string;
      code: number | string;
      type: number | string;
    };
    new_account?: {
      creator: number | string;
      name: number | string;
      /**
       * The owner and active authorities have the same shape as auth in update_auth, written out
       * again because that type is nested in the schema.
       */
      owner: {
        threshold: number;
        keys: {
          weight: number;
          type: number;
          key: string;
        }[];
        accounts: {
          weight: number;
          account: {
            actor: number | string;
            permission: number | string;
          };
        }[];
        waits: {
          wait_sec: number;
          weight: number;
        }[];
      };
      active: {
        threshold: number;
        keys: {
          weight: number;
          type: number;
          key: string;
        }[];
        accounts: {
          weight: number;
          account: {
            actor: number | string;
            permission: number | string;
          };
        }[];
        waits: {
          wait_sec: number;
          weight: number;
        }[];
      };
    };
    unknown?: {
      /**
       * The size of the whole data, of which data_chunk can hold a part. EosTxActionRequest has a
       * data_size to ask for more.
       */
      data_size: number;
      data_chunk: string | null;
    };
  };
  EosSignedTx: {
    signature: string;
  };
  BinanceGetAddress: {
    address_n: number[];
    show_display: boolean | null;
  };
  BinanceAddress: {
    address: string;
  };
  BinanceGetPublicKey: {
    address_n: number[];
    show_display: boolean | null;
  };
  BinancePublicKey: {
    public_key: string;
  };
  BinanceSignTx: {
    address_n: number[];
    msg_count: number;
    account_number: number | string | null;
    chain_id: string | null;
    memo: string | null;
    sequence: number | string | null;
    source: number | string | null;
  };
  /**
   * Without an index, so the sender has to track which of the msg_count messages is next.
   */
  BinanceTxRequest: Record<string, never>;
  BinanceTransferMsg: {
    inputs: {
      address: string;
      coins: {
        amount: number | string;
        denom: string;
      }[];
    }[];
    outputs: {
      address: string;
      coins: {
        amount: number | string;
        denom: string;
      }[];
    }[];
  };
  BinanceOrderMsg: {
    id: string | null;
    ordertype?: 'OT_UNKNOWN' | 'MARKET' | 'LIMIT' | 'OT_RESERVED';
    price: number | string | null;
    quantity: number | string | null;
    sender: string | null;
    side?: 'SIDE_UNKNOWN' | 'BUY' | 'SELL';
    symbol: string | null;
    timeinforce?: 'TIF_UNKNOWN' | 'GTE' | 'TIF_RESERVED' | 'IOC';
  };
  BinanceCancelMsg: {
    /**
     * Names the order to cancel by the id it was placed with.
     */
    refid: string | null;
    sender: string | null;
    symbol: string | null;
  };
  BinanceSignedTx: {
    signature: string;
    public_key: string;
  };
  WebAuthnListResidentCredentials: Record<string, never>;
  WebAuthnCredentials: Record<string, never>;
  WebAuthnAddResidentCredential: Record<string, never>;
  WebAuthnRemoveResidentCredential: Record<string, never>;
  DebugLinkLayout: Record<string, never>;
  DebugLinkReseedRandom: Record<string, never>;
  DebugLinkRecordScreen: Record<string, never>;
  DebugLinkEraseSdCard: Record<string, never>;
  DebugLinkWatchLayout: Record<string, never>;
  /**
   * This and the next five messages are the narrow forms of TxAck: what it leaves optional is
   * required here, so a missing part already shows as a type error.
   */
  TxAckInput: {
    tx: {
      input: Messages['TxInput'];
    };
  };
  TxAckOutput: {
    tx: {
      output: Messages['TxOutput'];
    };
  };
  TxAckPrevMeta: {
    /**
     * Here tx is the PrevTx itself, whereas the neighbouring messages wrap their part in one more
     * object.
     */
    tx: Messages['PrevTx'];
  };
  TxAckPrevInput: {
    tx: {
      input: Messages['PrevInput'];
    };
  };
  TxAckPrevOutput: {
    tx: {
      output: Messages['PrevOutput'];
    };
  };
  TxAckPrevExtraData: {
    tx: {
      extra_data_chunk: string;
    };
  };
  /**
   * The keys can be given in two ways: pubkeys has a path with each node, while nodes has bare
   * nodes that share the address_n of this message.
   */
  MultisigRedeemScriptType: {
    pubkeys: {
      node: Messages['HDNodeType'];
      address_n: number[];
    }[];
    signatures: string[];
    m: number;
    nodes: Messages['HDNodeType'][];
    address_n: number[];
  };
  TxInput: {
    address_n: number[];
    /**
     * Together with prev_index this names the output that is spent.
     */
    prev_hash: string;
    prev_index: number;
    script_sig: string | null;
    sequence: number | null;
    script_type?: 'SPENDADDRESS' | 'SPENDMULTISIG' | 'EXTERNAL' | 'SPENDWITNESS' | 'SPENDP2SHWITNESS' | 'SPENDTAPROOT';
    multisig?: Messages['MultisigRedeemScriptType'];
    amount: number | string;
    decred_tree: number | null;
    witness: string | null;
    ownership_proof: string | null;
    commitment_data: string | null;
    orig_hash: string | null;
    orig_index: number | null;
    decred_staking_spend?: 'SSGen' | 'SSRTX';
    script_pubkey: string | null;
  };
  /**
   * The destination is an address for an outside recipient or an address_n for a key of the device
   * itself.
   */
  TxOutput: {
    address: string | null;
    address_n: number[];
    amount: number | string;
    script_type?: 'PAYTOADDRESS' | 'PAYTOSCRIPTHASH' | 'PAYTOMULTISIG' | 'PAYTOOPRETURN' | 'PAYTOWITNESS' | 'PAYTOP2SHWITNESS' | 'PAYTOTAPROOT';
    multisig?: Messages['MultisigRedeemScriptType'];
    op_return_data: string | null;
    orig_hash: string | null;
    orig_index: number | null;
  };
  /**
   * Describes an earlier transaction whose inputs and outputs come separately. The version, lock
   * time and counts are required because they go into the hash that identifies it.
   */
  PrevTx: {
    version: number;
    lock_time: number;
    inputs_count: number;
    outputs_count: number;
    extra_data_len: number | null;
    expiry: number | null;
    version_group_id: number | null;
    timestamp: number | null;
    branch_id: number | null;
  };
  PrevInput: {
    prev_hash: string;
    prev_index: number;
    script_sig: string;
    sequence: number;
    decred_tree: number | null;
  };
  PrevOutput: {
    amount: number | string;
    script_pubkey: string;
    decred_script_version: number | null;
  };
  /**
   * The three numbers together locate one certificate on the chain: the block, the transaction in
   * it and the certificate in that.
   */
  CardanoBlockchainPointerType: {
    block_index: number;
    tx_index: number;
    certificate_index: number;
  };
  CardanoNativeScript: {
    /**
     * Decides which fields count: key_hash or key_path for 'PUB_KEY', scripts for 'ALL', 'ANY' and
     * 'N_OF_K', and the field of the same name for the two time limits.
     */
    type: 'PUB_KEY' | 'ALL' | 'ANY' | 'N_OF_K' | 'INVALID_BEFORE' | 'INVALID_HEREAFTER';
    scripts: Messages['CardanoNativeScript'][];
    key_hash: string | null;
    key_path: number[];
    /**
     * Belongs to 'N_OF_K': a value of 2 with three entries in scripts is met by any two of them.
     */
    required_signatures_count: number | null;
    invalid_before: number | string | null;
    invalid_hereafter: number | string | null;
  };
  CardanoAddressParametersType: {
    /**
     * The name tells which parts are needed. 'BASE_SCRIPT_KEY' takes script_payment_hash for the
     * payment and a staking key, given by address_n_staking or staking_key_hash; the pointer types
     * need certificate_pointer.
     */
    address_type: 'BASE' | 'BASE_SCRIPT_KEY' | 'BASE_KEY_SCRIPT' | 'BASE_SCRIPT_SCRIPT' | 'POINTER' | 'POINTER_SCRIPT' | 'ENTERPRISE' | 'ENTERPRISE_SCRIPT' | 'BYRON' | 'REWARD' | 'REWARD_SCRIPT';
    address_n: number[];
    address_n_staking: number[];
    staking_key_hash: string | null;
    certificate_pointer?: Messages['CardanoBlockchainPointerType'];
    script_payment_hash: string | null;
    script_staking_hash: string | null;
  };
  CardanoPoolMetadataType: {
    url: string;
    hash: string;
  };
  CardanoPoolParametersType: {
    pool_id: string;
    vrf_key_hash: string;
    pledge: number | string;
    cost: number | string;
    /**
     * The margin is a fraction of two integers: 3 and 100 stand for three percent.
     */
    margin_numerator: number | string;
    margin_denominator: number | string;
    reward_account: string;
    owners: Messages['CardanoPoolOwner'][];
    relays: Messages['CardanoPoolRelayParameters'][];
    metadata?: Messages['CardanoPoolMetadataType'];
    owners_count: number;
    relays_count: number;
  };
  CardanoCatalystRegistrationParametersType: {
    voting_public_key: string;
    staking_path: number[];
    reward_address_parameters: Messages['CardanoAddressParametersType'];
    nonce: number | string;
  };
  /**
   * A node of a BIP 32 tree. The public key and chain code together allow deriving the children
   * that aren't hardened, even when private_key is null.
   */
  HDNodeType: {
    depth: number;
    fingerprint: number;
    /**
     * Hardened children start at 2147483648, so child 0' has that number and child 0 has 0.
     */
    child_num: number;
    chain_code: string;
    private_key: string | null;
    public_key: string;
  };
  IdentityType: {
    proto: string | null;
    user: string | null;
    host: string | null;
    /**
     * A string here, while the port in CardanoPoolRelayParameters is a number.
     */
    port: string | null;
    path: string | null;
    index: number | null;
  };
  MoneroTransactionSourceEntry: Record<string, never>;
  MoneroTransactionDestinationEntry: Record<string, never>;
  MoneroTransactionRsigData: Record<string, never>;
  StellarAsset: {
    /**
     * 'NATIVE' needs neither code nor issuer. The other two need both, with a code of up to 4
     * characters for 'ALPHANUM4' and of 5 to 12 for 'ALPHANUM12'.
     */
    type: 'NATIVE' | 'ALPHANUM4' | 'ALPHANUM12';
    code: string | null;
    issuer: string | null;
  };
}
