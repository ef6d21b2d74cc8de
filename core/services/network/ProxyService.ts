import { errorMessage } from '../../../common/errorMessage';
import { takeProxyApart } from '../../../common/takeProxyApart';
import type { ResultEnvelope } from '../../../common/types/result';
import type { ProxyConfig, ProxyTestResult } from '../../../common/types/system/proxy';
import type { SettingValue } from '../../../common/types/system/setting';
import { SettingDAO } from '../../dao/SettingDAO';
import { attemptDownload } from '../attempt';
import { requestThroughProxy, type TestConditions } from './requestThroughProxy';

const DEFAULTS: ProxyConfig = { enabled: false, protocol: 'http', host: '127.0.0.1', port: '7890' };
const FIELDS = ['enabled', 'protocol', 'host', 'port'] as const;

/** Answers a plain request from anywhere. */
const TEST_TARGET = 'https://www.googleapis.com/discovery/v1/apis';

/** What a page hands over: an earlier edition of the settings page sent the protocol as a record. */
type GivenConfig = Partial<Omit<ProxyConfig, 'protocol'>> & { readonly protocol?: unknown };

interface ProxyParts extends TestConditions {
  readonly settings?: SettingDAO;
  readonly env?: NodeJS.ProcessEnv;
  readonly target?: string;
}

/** The user's way out of the core's requests, which read it from the process environment. */
export class ProxyService {
  private readonly settings: SettingDAO;
  private readonly env: NodeJS.ProcessEnv;
  private readonly target: string;
  private readonly conditions: TestConditions;

  constructor({
    settings = new SettingDAO(),
    env = process.env,
    target = TEST_TARGET,
    ...conditions
  }: ProxyParts = {}) {
    this.settings = settings;
    this.env = env;
    this.target = target;
    this.conditions = conditions;
  }

  getConfig(): ProxyConfig {
    try {
      return this.readStored();
    } catch (error) {
      console.error('[ProxyService] 获取配置失败:', error);
      return DEFAULTS;
    }
  }

  /** What the record leaves out stays as it is stored. */
  saveConfig(given: GivenConfig): ResultEnvelope {
    try {
      const stored = this.readStored();
      const protocol = 'protocol' in given ? readProtocol(given.protocol) : stored.protocol;
      const config = takeProxyApart({ ...stored, ...given, protocol });
      // An address in the field for the host can bring its port.
      const changed = FIELDS.filter((name) => name in given || config[name] !== stored[name]);
      this.settings.setMultiple(
        Object.fromEntries(
          changed.map((name) => [`proxy_${name}`, { value: String(config[name]), type: 'string' as const }]),
        ),
      );
      this.applyConfig(config);
      return { success: true, message: '代理配置已保存' };
    } catch (error) {
      console.error('[ProxyService] 保存配置失败:', error);
      return { success: false, error: errorMessage(error) };
    }
  }

  applyConfig(config: ProxyConfig): void {
    const address = toAddress(config);
    if (config.enabled && !isComplete(address)) {
      // Such as half of one that is being typed. It would stop every request, those to this computer too.
      console.warn('[ProxyService] 代理地址无效，未应用');
      return;
    }
    for (const name of ['HTTP_PROXY', 'HTTPS_PROXY']) {
      if (config.enabled) this.env[name] = address;
      else delete this.env[name];
    }
    // Without the login that an address can hold.
    console.log(
      config.enabled ? `[ProxyService] 已应用代理: ${new URL(address).host}` : '[ProxyService] 已禁用代理',
    );
  }

  /** Tries a proxy, switched on or not. */
  testConnection(config: ProxyConfig): Promise<ResultEnvelope<ProxyTestResult>> {
    return attemptDownload('[ProxyService] 测试', async () => {
      const start = performance.now();
      const address = toAddress(takeProxyApart(config));
      if (!isComplete(address)) throw new Error('代理地址无效，请检查主机地址和端口');
      const status = await requestThroughProxy(address, this.target, this.conditions);
      const latency = Math.round(performance.now() - start);
      if (status !== 200) throw new Error(`HTTP ${status}: 无法访问 Google API`);
      return { success: true, data: { latency, message: `代理连接成功！延迟: ${latency}ms` } };
    });
  }

  private readStored(): ProxyConfig {
    const read = (name: string) => this.settings.get(`proxy_${name}`)?.value;
    return takeProxyApart({
      enabled: read('enabled') === 'true',
      protocol: this.mendProtocol(read('protocol')),
      host: String(read('host') || DEFAULTS.host),
      port: String(read('port') || DEFAULTS.port),
    });
  }

  private mendProtocol(stored: SettingValue | undefined): string {
    if (stored === undefined || stored === '') return DEFAULTS.protocol;
    if (typeof stored === 'string' && stored !== '[object Object]') return stored;
    console.warn('[ProxyService] 检测到损坏的 protocol 值，重置为 http');
    this.settings.set('proxy_protocol', DEFAULTS.protocol, 'string');
    return DEFAULTS.protocol;
  }
}

function readProtocol(given: unknown): string {
  if (typeof given === 'string') return given;
  const isRecord = typeof given === 'object' && given !== null && 'value' in given;
  return isRecord && typeof given.value === 'string' ? given.value : DEFAULTS.protocol;
}

function toAddress({ protocol, host, port }: ProxyConfig): string {
  return `${protocol}://${host}:${port}`;
}

/** Half an address in the field for the host can read as another host with a path: "http://http://:7890". */
function isComplete(address: string): boolean {
  return URL.canParse(address) && new URL(address).pathname.length <= 1;
}
