/** Texts that phones write into devices and records, as the catalogue has them in each language. */
export const storedTexts = {
  'appBlock.allIp': [
    'All addresses',
    '所有IP',
    'Tất cả địa chỉ',
    'Tüm adresler',
    'Все адреса',
    'Semua alamat',
    'IP ทั้งหมด',
    'Todas las direcciones',
    'လိပ်စာအားလုံး',
  ],
  'common.allTime': [
    'All times',
    '所有时段',
    'Mọi lúc',
    'Her zaman',
    'Всегда',
    'Setiap waktu',
    'ทุกเวลา',
    'Todo el tiempo',
    'အချိန်တိုင်း',
  ],
  'common.workday': [
    'Workdays',
    '工作日',
    'Ngày làm việc',
    'Hafta içi',
    'Рабочие дни',
    'Hari kerja',
    'วันทำงาน',
    'Días laborables',
    'အလုပ်ဖွင့်ရက်များ',
  ],
  'common.weekend': [
    'Weekend',
    '周末',
    'Cuối tuần',
    'Hafta sonu',
    'Выходные',
    'Akhir pekan',
    'วันหยุดสุดสัปดาห์',
    'Fin de semana',
    'စနေ၊ တနင်္ဂနွေ',
  ],
  // The speed limit of the main Wi-Fi, as "Set up all networks at once" names it.
  'sceneConfig.mainWifi': [
    'Main Wi-Fi',
    '主 Wi-Fi',
    'Wi-Fi chính',
    'Ana Wi-Fi',
    'Основной Wi-Fi',
    'Wi-Fi utama',
    'Wi-Fi หลัก',
    'Wi-Fi principal',
    'ပင်မ Wi-Fi',
  ],
  // Why a network isn't in the cloud, if the cloud wasn't even asked.
  'common.failedForNow': [
    'Failed, try again in a moment',
    '失败，请稍后再试',
    'Thất bại, hãy thử lại sau giây lát',
    'Olmadı, birazdan tekrar deneyin',
    'Не получилось, попробуйте чуть позже',
    'Gagal, coba beberapa saat lagi',
    'ไม่สำเร็จ ลองอีกครั้งในอีกสักครู่',
    'Falló; inténtelo en un momento',
    'မအောင်မြင်ပါ၊ ခဏနေမှ ထပ်စမ်းပါ',
  ],
  // The name of a scene that has none of its own.
  'domain.commonScence': ['General', '通用', 'Chung', 'Genel', 'Общее', 'Umum', 'ทั่วไป', 'အထွေထွေ'],
  'netBridgeMng.locked': [
    'Locked',
    '已锁定',
    'Đã khóa',
    'Kilitli',
    'Закреплён',
    'Terkunci',
    'ล็อกแล้ว',
    'Bloqueado',
    'သော့ခတ်ထားသည်',
  ],
  // What the cloud appends to the name of a network that it has renamed by itself.
  'utils.autoGen': [
    ' (auto)',
    '（自动生成）',
    ' (tự động)',
    ' (otomatik)',
    ' (авто)',
    ' (otomatis)',
    ' (อัตโนมัติ)',
    ' (automático)',
    ' (အလိုအလျောက်)',
  ],
};

export type StoredText = keyof typeof storedTexts;

/** Returns whether `stored` is this text in any language. */
export const isStoredText = (key: StoredText, stored: string | undefined): boolean =>
  !!stored && storedTexts[key].includes(stored);
