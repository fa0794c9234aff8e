/*
 * Holds a formula as a tree of IValue nodes and works it out afresh at each read of Value.
 * Expression.Value asks the root, which asks its operands, down to the Number and Parameter
 * leaves; no node stores a result. To evaluate for other inputs, set Value on the entries of
 * Expression.Parameters, then read Expression.Value again. ToString walks the same tree and puts
 * brackets around the arithmetic operations.
 */
namespace Duzu;

/// <summary>A part of a formula that can be worked out to a number.</summary>
public interface IValue
{
    double Value { get; }
}

public class Number(double value) : IValue
{
    public double Value { get; set; } = value;
    public override string ToString() => FormattableString.Invariant($"{Value}");
}

/// <summary>A name in a formula; the same name is the same parameter throughout.</summary>
public sealed class Parameter(string name) : Number(0)
{
    public override string ToString() => name;
}

public sealed class OperationSum(params IValue[] values) : IValue
{
    public double Value => values.Sum(v => v.Value);
    public override string ToString() => $"( {string.Join(" + ", values.AsEnumerable())} )";
}

public sealed class OperationProduct(params IValue[] values) : IValue
{
    /// <summary>
    /// Aggregate has no seed, so an empty list throws InvalidOperationException, whereas an empty
    /// OperationSum gives 0.
    /// </summary>
    public double Value => values.Select(v => v.Value).Aggregate((a, b) => a * b);
    public override string ToString() => $"( {string.Join(" * ", values.AsEnumerable())} )";
}

public sealed class OperationModulo(IValue left, IValue right) : IValue
{
    /// <summary>
    /// The remainder takes the sign of the left side: -7 % 3 gives -1. A right side of 0 gives NaN,
    /// not an exception.
    /// </summary>
    public double Value => left.Value % right.Value;
    public override string ToString() => $"( {left} % {right} )";
}

public sealed class OperationPower(IValue value, IValue power) : IValue
{
    public double Value => Math.Pow(value.Value, power.Value);
    public override string ToString() => $"( {value}^{power} )";
}

public sealed class OperationNegate(IValue value) : IValue
{
    public double Value => -value.Value;
    public override string ToString() => $"( -{value} )";
}

public sealed class OperationReciprocal(IValue value) : IValue
{
    public double Value => 1 / value.Value;
    public override string ToString() => $"( 1/{value} )";
}

public sealed class MultiParameterList(params IValue[] values) : IValue
{
    public IValue[] Parameters => values;
    /// <summary>
    /// Where one number is wanted, the list counts as its first element, or as 0 when empty.
    /// </summary>
    public double Value => values.Length > 0 ? values[0].Value : 0;
    public override string ToString() => string.Join(", ", values.AsEnumerable());
}

public sealed class CustomFunction(string name, Func<double[], double> function, params IValue[] parameters) : IValue
{
    /// <summary>
    /// Every argument is worked out before the call, in order, even one that the function ignores.
    /// </summary>
    public double Value => function([.. parameters.Select(p => p.Value)]);
    public override string ToString() => parameters.Length == 0 ? name : $"{name}( {string.Join(", ", parameters.AsEnumerable())} )";
}

/// <summary>A formula that has been read.</summary>
public sealed class Expression
{
    public Dictionary<string, Parameter> Parameters { get; } = [];
    public IValue ExpressionTree { get; internal set; } = new Number(0);
    public double Value => ExpressionTree.Value;
    public override string ToString() => ExpressionTree.ToString()!;
}
