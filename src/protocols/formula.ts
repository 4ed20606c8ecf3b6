/**
 * Dose formulas come from the server as text and are read here, never run as code: numbers, `* / + -`,
 * parentheses and %KG%, the weight.
 */

/** Ten times the longest in use: parentheses without end would overflow the stack in the middle of a code. */
const LONGEST = 200;
const TOKEN = /\s*(%KG%|\d+\.?\d*|\.\d+|[-+*/()])/y;

function tokensOf(formula: string): string[] | null {
  const text = formula.trimEnd();
  if (text.length > LONGEST) return null;
  const tokens: string[] = [];
  TOKEN.lastIndex = 0;
  while (TOKEN.lastIndex < text.length) {
    const found = TOKEN.exec(text);
    if (!found) return null;
    tokens.push(found[1]!);
  }
  return tokens;
}

/** The result, or NaN for whatever is no formula, has no weight or divides by zero. */
export function evaluate(formula: string, weight: number): number {
  const tokens = tokensOf(formula);
  if (!tokens) return NaN;
  let next = 0;

  function sum(): number {
    let value = product();
    while (tokens![next] === '+' || tokens![next] === '-') {
      value = tokens![next++] === '+' ? value + product() : value - product();
    }
    return value;
  }
  function product(): number {
    let value = operand();
    while (tokens![next] === '*' || tokens![next] === '/') {
      value = tokens![next++] === '*' ? value * operand() : value / operand();
    }
    return value;
  }
  function operand(): number {
    const token = tokens![next++];
    if (token === '%KG%') return weight;
    if (token !== '(') return token && /[\d]/.test(token) ? Number(token) : NaN;
    const value = sum();
    return tokens![next++] === ')' ? value : NaN;
  }

  const value = sum();
  return next === tokens.length && Number.isFinite(value) ? value : NaN;
}
