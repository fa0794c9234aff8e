/*
 * Turns a formula into a tree of values, which Evaluate reads at once and EvaluateExpression hands
 * out. Groups in brackets are first cut out into a list and replaced by tokens, so that the
 * operator rules see flat text; a group is parsed when its token is reached. Constants and
 * functions are looked up during parsing, so they must be added before it. The list and the
 * present expression belong to the parser, so it can work on only one formula at a time.
 */
using System.Globalization;

namespace Duzu;

/// <summary>
/// Reads the formulas that servers send. It splits a text at its weakest operator and reads the parts the same way; the order
/// of the rules in <see cref="Parse"/> is the order of precedence, and formulas rely on its oddities.
/// </summary>
public sealed class ExpressionParser
{
    public sealed class ParseException(string message) : Exception(message);

    private const string FirstLetters = "abcdefghijklmnopqrstuvwxyz§$";
    /// <summary>
    /// The texts of the groups, by the index in their tokens. Entries stay until the next formula,
    /// because tokens that are still unread point to them.
    /// </summary>
    private readonly List<string> m_BracketHeap = [];
    private readonly Dictionary<string, Func<double>> m_Consts = [];
    private readonly Dictionary<string, Func<double[], double>> m_Funcs = [];
    private Expression m_Context = new();

    public ExpressionParser()
    {
        AddConst("PI", () => Math.PI);
        AddConst("e", () => Math.E);
        // A missing argument counts as 0 and further ones are ignored, so "max(-5)" gives 0.
        void Add(string name, Func<double, double, double> function) =>
            AddFunc(name, arguments => function(arguments.ElementAtOrDefault(0), arguments.ElementAtOrDefault(1)));
        Add("sqrt", (a, _) => Math.Sqrt(a));
        Add("abs", (a, _) => Math.Abs(a));
        Add("ln", (a, _) => Math.Log(a));
        Add("floor", (a, _) => Math.Floor(a));
        Add("ceiling", (a, _) => Math.Ceiling(a));
        // Halves go to the even neighbour: 2.5 becomes 2.
        Add("round", (a, _) => Math.Round(a));
        Add("sin", (a, _) => Math.Sin(a));
        Add("cos", (a, _) => Math.Cos(a));
        Add("tan", (a, _) => Math.Tan(a));
        Add("asin", (a, _) => Math.Asin(a));
        Add("acos", (a, _) => Math.Acos(a));
        Add("atan", (a, _) => Math.Atan(a));
        Add("atan2", Math.Atan2);
        Add("min", Math.Min);
        Add("max", Math.Max);
        // One argument is the upper bound, two are the range; any other count gives a number from
        // 0 to below 1.
        AddFunc("rnd", arguments => arguments switch
        {
            [var most] => most * Random.Shared.NextDouble(),
            [var from, var to] => from + Random.Shared.NextDouble() * (to - from),
            _ => Random.Shared.NextDouble(),
        });
    }

    /// <summary>Adds a name whose value is asked for at every evaluation.</summary>
    public void AddConst(string name, Func<double> value) => m_Consts[name] = value;
    public void AddFunc(string name, Func<double[], double> function) => m_Funcs[name] = function;

    public double Evaluate(string text) => EvaluateExpression(text).Value;

    public Expression EvaluateExpression(string text)
    {
        m_BracketHeap.Clear();
        var expression = m_Context = new Expression();
        expression.ExpressionTree = Parse(text);
        return expression;
    }

    /// <summary>Whether a text begins as a name does: callers use it as a rough check of a whole formula.</summary>
    public bool ValidIdentifier(string text)
    {
        // Only the first character, spaces and whole names are checked: "max(2,3)" passes, but
        // "2*x", "(x)", "max(2, 3)" and a bare "PI" don't.
        text = text.Trim();
        return text != "" && !text.Contains(' ') && FirstLetters.Contains(char.ToLowerInvariant(text[0])) && !m_Consts.ContainsKey(text)
            && !m_Funcs.ContainsKey(text);
    }

    private IValue Parse(string text)
    {
        text = text.Trim();
        while (text.IndexOf('(') is >= 0 and var bracket) text = SubstitudeBracket(text, bracket);
        // Constants come before the operators, or else "%bet%" would be split as a modulo.
        if (m_Consts.TryGetValue(text, out var constant)) return new CustomFunction(text, _ => constant());
        if (text.Contains(',')) return new MultiParameterList(ParseFilled(text.Split(',')));
        // Plus is split before minus so that "5-3+2" becomes (5-3)+2 = 4; the other way round it
        // would be 5-(3+2) = 0. For the same reason "*" comes before "/": "8/4*2" is 4, not 1.
        if (text.Contains('+')) return One(ParseFilled(text.Split('+')), parts => new OperationSum(parts));
        if (text.Contains('-')) return One(FirstAndRest(text.Split('-'), part => new OperationNegate(part)), parts => new OperationSum(parts));
        if (text.Contains('*')) return new OperationProduct([.. text.Split('*').Select(Parse)]);
        if (text.Contains('/')) return new OperationProduct(FirstAndRest(text.Split('/'), part => new OperationReciprocal(part)));
        if (text.Contains('%'))
            return text.Split('%') is [var left, var right]
                ? new OperationModulo(Parse(left), Parse(right))
                : throw new ParseException("Invalid modulo expression");
        // The split is at the first "^", so powers group from the right: "2^3^2" is 2^9 = 512.
        if (text.IndexOf('^') is >= 0 and var power) return new OperationPower(Parse(text[..power]), Parse(text[(power + 1)..]));

        var group = text.IndexOf('&');
        if (group > 0 && m_Funcs.TryGetValue(text[..group], out var function))
        {
            // The rest starts with the token, so this call goes straight to the group's text. A
            // list gives its parts as arguments, anything else is the only argument.
            var inner = Parse(text[group..]);
            return new CustomFunction(text[..group], function, inner is MultiParameterList list ? list.Parameters : [inner]);
        }
        if (group >= 0 && text.IndexOf(';') is >= 2 and var end)
        {
            // A name or number directly before the brackets is passed over.
            return end > group && int.TryParse(text[(group + 1)..end], NumberStyles.None, CultureInfo.InvariantCulture, out var index)
                && index < m_BracketHeap.Count
                ? Parse(m_BracketHeap[index]) : throw new ParseException("Can't parse substitude token");
        }
        // Formulas write a decimal point whatever the player's language.
        if (double.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var number)) return new Number(number);
        if (!ValidIdentifier(text)) throw new ParseException("Reached unexpected end within the parsing tree");
        // A name that occurs several times in a formula shares one parameter.
        if (!m_Context.Parameters.TryGetValue(text, out var parameter)) m_Context.Parameters[text] = parameter = new Parameter(text);
        return parameter;
    }

    private IValue[] ParseFilled(IEnumerable<string> parts) => [.. parts.Where(p => p.Trim() != "").Select(Parse)];

    /// <summary>
    /// Leaves the first part as it is and wraps the others: "10-2-3" becomes 10, -2, -3. The empty
    /// part before a leading minus drops out, so "-5" is just the negated 5.
    /// </summary>
    private IValue[] FirstAndRest(string[] parts, Func<IValue, IValue> wrap) => [.. ParseFilled(parts[..1]), .. ParseFilled(parts[1..]).Select(wrap)];

    private static IValue One(IValue[] parts, Func<IValue[], IValue> several) => parts.Length == 1 ? parts[0] : several(parts);

    /// <summary>Takes the group in brackets that begins at <paramref name="start"/> out of the text, and leaves "&amp;index;" in its place.</summary>
    private string SubstitudeBracket(string text, int start)
    {
        var depth = 0;
        for (var i = start; i < text.Length; i++)
        {
            if (text[i] == '(') depth++;
            if (text[i] != ')' || --depth > 0) continue;
            // An empty pair of brackets ends in the exception, too.
            if (i == start + 1) break;
            m_BracketHeap.Add(text[(start + 1)..i]);
            return $"{text[..start]}&{m_BracketHeap.Count - 1};{text[(i + 1)..]}";
        }
        throw new ParseException("Bracket not closed!");
    }
}
