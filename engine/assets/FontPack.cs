namespace Engine;

/// <summary>A font as bundles carry it: its own file, followed by those that step in for letters it lacks.</summary>
public static class FontPack
{
    public static byte[] Write(IReadOnlyCollection<byte[]> files)
    {
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        writer.Write(files.Count);
        foreach (var file in files)
        {
            writer.Write(file.Length);
            writer.Write(file);
        }
        return bytes.ToArray();
    }

    public static FontFace Read(string name, byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var faces = Enumerable.Range(0, reader.ReadInt32())
            .Select(_ => FontFace.Load(name, reader.ReadBytes(reader.ReadInt32())) ?? throw new InvalidDataException($"'{name}' is no font.")).ToList();
        faces[0].Fallbacks.AddRange(faces.Skip(1));
        return faces[0];
    }
}
