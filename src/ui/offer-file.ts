import { isApp, toast } from 'shell';
import { withRuntime } from '../platform/runtime';

/** Gives the member a file to keep: a browser downloads it, the app leaves it to the phone. */
export async function offerFile(name: string, file: Blob): Promise<void> {
  if (isApp()) {
    const bytes = await file.arrayBuffer();
    withRuntime((runtime) => runtime.offerFile(name, bytes).catch(() => toast('文件保存失败，请重试', 1000)));
    return;
  }
  const link = document.createElement('a');
  link.download = name;
  link.href = URL.createObjectURL(file);
  link.click();
  // The browser still has to take it.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
