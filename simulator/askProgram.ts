/** Reads a started program's state, or has it do one thing first; its complaint becomes the error. */
export async function askProgram<State>(url: string, command?: { body: unknown }): Promise<State> {
  const response = await fetch(url, command && { method: 'POST', body: JSON.stringify(command.body) });
  const answer = (await response.json()) as State & { error?: string };
  if (!response.ok) throw new Error(answer.error);
  return answer;
}
