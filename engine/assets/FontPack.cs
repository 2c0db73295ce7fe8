namespace Engine;

/// <summary>A font as bundles carry it: its own file, the one for bold parts, and those that step in for letters it lacks.</summary>
public static class FontPack
{
    public static byte[] Write(byte[] file, byte[]? bold, IReadOnlyCollection<byte[]> fallbacks)
    {
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        foreach (var part in (byte[][])[file, bold ?? [], .. fallbacks])
        {
            writer.Write(part.Length);
            writer.Write(part);
        }
        return bytes.ToArray();
    }

    public static FontFace Read(string name, byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var font = ReadFace()!;
        font.Bold = ReadFace();
        while (reader.BaseStream.Position < bytes.Length) font.Fallbacks.Add(ReadFace()!);
        font.Bold?.Fallbacks.AddRange(font.Fallbacks);
        return font;

        FontFace? ReadFace()
        {
            var file = reader.ReadBytes(reader.ReadInt32());
            return file.Length == 0 ? null : FontFace.Load(name, file) ?? throw new InvalidDataException($"'{name}' is no font.");
        }
    }
}
