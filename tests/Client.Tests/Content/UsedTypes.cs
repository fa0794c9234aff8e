/*
 * Finds which folder's code uses which other folder's types and methods, from the compiled
 * assembly and its symbols. Of first learns from the symbols which file each method lies in, then
 * walks all types with their fields, signatures and method bodies. Members decodes the bodies, and
 * whatever is found goes through Add, which turns it into a pair of folders or drops it. HomeOf
 * gives a type its file, and depends on the method files being complete before the first type is
 * looked at.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Duzu.Tests;

/// <summary>Which folder's code uses what of which other folder, as the compiler saw it.</summary>
internal static class UsedTypes
{
    /// <summary>"Base/Core", "Table/Board": where a file lies.</summary>
    public readonly record struct Use(string From, string To, string What, string File);

    /// <summary>
    /// Keyed by the signed 16-bit value of each instruction, which is how Members looks them up.
    /// </summary>
    private static readonly Dictionary<short, OpCode> codes_ = typeof(OpCodes).GetFields(BindingFlags.Public | BindingFlags.Static)
        .Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value);
    /// <summary>
    /// The kind of debug entry that lists the documents of a type; Of picks the entries by it.
    /// </summary>
    private static readonly Guid typeDocuments_ = new("932E74BC-DBA9-4478-8D46-0F32A7BAB3D3");
    private const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Needs the .pdb beside the assembly and throws without it. Constants are copied into the code
    /// that uses them, so their use does not appear.
    /// </summary>
    public static IReadOnlyList<Use> Of(Assembly assembly)
    {
        using var symbols = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(assembly.Location, ".pdb")));
        var reader = symbols.GetMetadataReader();
        // Both go by metadata token: files has the one file of a method, shared has the methods
        // whose code comes from several.
        var (files, shared) = (new Dictionary<int, string>(), new HashSet<int>());
        foreach (var handle in reader.MethodDebugInformation)
        {
            // The document is nil when the method has no code to show or spans several files; its
            // sequence points then tell which.
            var information = reader.GetMethodDebugInformation(handle);
            // What a class with parts in many files sets up, it sets up in one place: that is nobody's.
            var documents = information.Document.IsNil
                ? information.GetSequencePoints().Select(point => point.Document).Distinct().ToArray()
                : [information.Document];
            if (documents is [var document]) files[MetadataTokens.GetToken(handle.ToDefinitionHandle())] = Name(document);
            else if (documents.Length > 1) shared.Add(MetadataTokens.GetToken(handle.ToDefinitionHandle()));
        }
        // Parts of types without any code.
        var bare = reader.CustomDebugInformation.Select(reader.GetCustomDebugInformation)
            .Where(information => reader.GetGuid(information.Kind) == typeDocuments_)
            .ToDictionary(information => MetadataTokens.GetToken(information.Parent),
                information => Documents(reader.GetBlobReader(information.Value)).ToArray());

        var (uses, homes) = (new HashSet<Use>(), new Dictionary<Type, string?>());
        foreach (var type in assembly.GetTypes())
        {
            var home = HomeOf(type);
            Add(home, type.BaseType);
            // Interfaces that the base type already brings are left out, so they are not charged
            // to this type again.
            foreach (var other in type.GetInterfaces().Except(type.BaseType?.GetInterfaces() ?? [])) Add(home, other);
            foreach (var field in type.GetFields(Declared)) Add(home, field.FieldType);
            foreach (var method in type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared)))
            {
                // A method set together from several files gets null, which Add drops. One without
                // symbols, such as an abstract method, falls back to the home of its type.
                var from = shared.Contains(method.MetadataToken) ? null : files.GetValueOrDefault(method.MetadataToken) ?? home;
                foreach (var parameter in method.GetParameters()) Add(from, parameter.ParameterType);
                if (method is MethodInfo { ReturnType: var answer }) Add(from, answer);
                foreach (var member in Members(method)) AddMember(from, member);
            }
        }
        return [.. uses];

        // Cuts the path down to what follows the client's root: ".../src/Client/Base/Core/A.cs"
        // becomes "Base/Core/A.cs".
        string Name(DocumentHandle document) => reader.GetString(reader.GetDocument(document).Name).Replace('\\', '/').Split("/src/Client/").Last();

        IEnumerable<string> Documents(BlobReader blob)
        {
            var documents = new List<string>();
            while (blob.RemainingBytes > 0) documents.Add(Name(MetadataTokens.DocumentHandle(blob.ReadCompressedInteger())));
            return documents;
        }

        // A partial class to which every folder adds has no home; its members have one.
        string? HomeOf(Type type)
        {
            // Closures and iterators are nested classes whose names begin with '<'; they belong to
            // the type they were made for.
            if (type.IsNested && type.Name.StartsWith('<')) return HomeOf(type.DeclaringType!);
            if (homes.TryGetValue(type, out var home)) return home;
            var parts = type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared))
                .Select(method => files.GetValueOrDefault(method.MetadataToken)).OfType<string>()
                .Concat(bare.GetValueOrDefault(type.MetadataToken) ?? []).Distinct().ToArray();
            // Parts in Base/Core/A.cs and Base/Core/B.cs give the first as home. With a part in
            // Table/Board, or no known file at all, the home is null.
            return homes[type] = parts.Select(Folder).Distinct().Count() == 1 ? parts[0] : null;
        }

        void AddMember(string? from, MemberInfo member)
        {
            switch (member)
            {
                case Type type: Add(from, type); break;
                case MethodBase method:
                    // Tokens are unique only within one module, so a method from elsewhere must
                    // not be looked up here.
                    var definition = method.Module == assembly.ManifestModule ? files.GetValueOrDefault(method.MetadataToken) : null;
                    // Goes by the method's own file, so a call to a partial class counts against
                    // the folder that added that method.
                    if (definition != null) Add(from, definition, $"{method.DeclaringType?.Name}.{method.Name}");
                    else Add(from, method.DeclaringType);
                    if (method.IsGenericMethod) foreach (var argument in method.GetGenericArguments()) Add(from, argument);
                    // Type arguments count as used too, even if the generic type itself comes from
                    // another library.
                    if (method.DeclaringType is { IsGenericType: true } owner) foreach (var argument in owner.GetGenericArguments()) Add(from, argument);
                    break;
                case FieldInfo field: Add(from, field.DeclaringType); break;
            }
        }

        // Takes a type or the path of a file as what is used; null on either side adds nothing.
        void Add(string? from, object? used, string what = "")
        {
            if (used is Type type)
            {
                // Arrays, references and pointers stand for their element type.
                if (type.HasElementType) { Add(from, type.GetElementType()); return; }
                // Comes before the check of the assembly, so that a List of a client's type still
                // counts that type.
                if (type.IsGenericType) foreach (var argument in type.GetGenericArguments()) Add(from, argument);
                if (type.IsGenericParameter || type.Assembly != assembly) return;
                (used, what) = (HomeOf(type), type.Name);
            }
            // Use within one folder is dropped here, so the two sides of a Use always differ.
            if (from != null && used is string to && Folder(from) != Folder(to)) uses.Add(new Use(Folder(from), Folder(to), what, Path.GetFileName(from)));
        }
    }

    private static string Folder(string file) => string.Join('/', file.Split('/').Take(2));

    /// <summary>
    /// Walks the instructions one by one and yields the types, methods and fields that they name.
    /// Each step must skip exactly the operand's size, or the next byte would be misread as an
    /// instruction.
    /// </summary>
    private static IEnumerable<MemberInfo> Members(MethodBase method)
    {
        if (method.GetMethodBody()?.GetILAsByteArray() is not { } code) yield break;
        // Tokens in generic code may refer to type parameters, which can only be resolved with
        // these at hand.
        var (types, methods) = (method.DeclaringType is { IsGenericType: true } type ? type.GetGenericArguments() : null, method.IsGenericMethod
            ? method.GetGenericArguments()
            : null);
        for (var at = 0; at < code.Length;)
        {
            // 0xFE opens an instruction of two bytes: FE 01 is looked up as 0xFE01, which is -511
            // as a short. Unchecked lets it wrap.
            var op = code[at] == 0xFE ? codes_[unchecked((short)(0xFE00 | code[at + 1]))] : codes_[code[at]];
            at += op.Size;
            if (op.OperandType is OperandType.InlineMethod or OperandType.InlineField or OperandType.InlineType or OperandType.InlineTok)
                yield return method.Module.ResolveMember(BitConverter.ToInt32(code, at), types, methods)!;
            // A switch holds a count and then four bytes for each target: three targets take 4 + 4
            // * 3 = 16. Tokens and long branches fall under the default of 4.
            at += op.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }
}
