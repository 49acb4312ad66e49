import { toast } from 'shell';
import { withRuntime } from '../../platform/runtime';

/** Puts a picture or video among those that the member has on his phone. Only the app can. */
export function saveToPhone(address: string, folder: `${string}/`): void {
  withRuntime(async (runtime) => {
    const { status, file } = await runtime.download(address, folder).catch(() => ({ status: 0, file: '' }));
    if (status !== 200) return toast('下载失败', 1000);
    runtime.saveToGallery(file).then(
      () => toast('已保存到手机相册', 1000),
      () => toast('保存失败，请重试！', 1000),
    );
  });
}
