/*
 * Fixes what ExpressionParser accepts, what it makes of odd input and which message a refusal
 * carries.
 */
namespace Duzu.Tests;

public sealed class ExpressionTests
{
    /// <summary>
    /// Powers group from the right, 2 ^ (3 ^ 2) = 512, but differences from the left, (10 - 4) - 3
    /// = 3. Halves round to the even number, so 2 + 4 = 6. An unknown function returns its first
    /// argument, and an unknown name 0.
    /// </summary>
    [Theory]
    [InlineData("2 + 3 * 4", 14)]
    [InlineData("10 - 4 - 3", 3)]
    [InlineData("2 ^ 3 ^ 2", 512)]
    [InlineData("8 / 2 / 2", 2)]
    [InlineData("-7 % 3", -1)]
    [InlineData("7.5 % 2", 1.5)]
    [InlineData("2 * 7 % 3", 2)]
    [InlineData("7 % 3 + 1", 2)]
    [InlineData("-(3)", -3)]
    [InlineData("1e5", 100000)]
    [InlineData("((1 + 2) * (3 + 4)) - 1", 20)]
    [InlineData("round(2.5) + round(3.5)", 6)]
    [InlineData("max(1)", 1)]
    [InlineData("min(4, 2, 1)", 2)]
    [InlineData("foo(3, 4)", 3)]
    [InlineData("2(3)", 3)]
    [InlineData("unknown", 0)]
    [InlineData("max(2,-62+7.6*ln(%bet%))", 7.998586827018997)]
    public void Formulas_are_worked_out(string text, double value)
    {
        var parser = new ExpressionParser();
        // The constant is a delegate that returns 10000: -62 + 7.6 * 9.2103 is about 7.9986, which
        // exceeds 2.
        parser.AddConst("%bet%", () => 10000);
        Assert.Equal(value, parser.Evaluate(text), 12);
    }

    [Theory]
    [InlineData("2 * -3", "Reached unexpected end within the parsing tree")]
    [InlineData("1e-5", "Reached unexpected end within the parsing tree")]
    [InlineData("9x", "Reached unexpected end within the parsing tree")]
    [InlineData("7 % 3 % 2", "Invalid modulo expression")]
    [InlineData("()", "Bracket not closed!")]
    [InlineData("(1", "Bracket not closed!")]
    [InlineData("&7;", "Can't parse substitude token")]
    public void Malformed_formulas_are_refused_with_the_reason(string text, string message)
    {
        var parser = new ExpressionParser();
        Assert.Equal(message, Assert.Throws<ExpressionParser.ParseException>(() => parser.Evaluate(text)).Message);
        // A refused formula must leave nothing behind that spoils the next one.
        Assert.Equal(3, parser.Evaluate("(1 + 2)"));
    }
}
