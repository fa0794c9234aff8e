/*
 * Checks by reflection how methods, fields and properties are named in three assemblies, each
 * found through one of its types.
 */
using System.Reflection;

namespace Duzu.Tests;

public sealed class NamesTests
{
    /// <summary>The client, the rules and the messages spell some in other ways, and keep them.</summary>
    [Theory]
    [InlineData(typeof(Stage))]
    [InlineData(typeof(Clock))]
    [InlineData(typeof(Backend.Feature))]
    public void Methods_begin_with_a_capital_and_only_private_fields_end_with_a_line(Type of)
    {
        const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;
        // Passes over what the compiler makes, and names with a dot: constructors and explicit
        // implementations of interfaces.
        var members = of.Assembly.GetTypes().Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute))).SelectMany(type => type.GetMembers(All))
            .Where(member => !member.IsDefined(typeof(CompilerGeneratedAttribute)) && !member.Name.Contains('<') && !member.Name.Contains('.'));
        // Special names are exempt, such as accessors like get_X and the public value__ field of
        // an enum, which would otherwise fail.
        Assert.Empty(members.Where(member => member switch
        {
            MethodInfo method => !method.IsSpecialName && char.IsLower(method.Name[0]),
            FieldInfo { IsSpecialName: false, IsPublic: true } or FieldInfo { IsFamily: true } or PropertyInfo => member.Name.EndsWith('_'),
            _ => false,
        }).Select(member => $"{member.DeclaringType!.Name}.{member.Name}"));
    }
}
