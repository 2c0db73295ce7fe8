using Google.FlatBuffers;

namespace Backend.Core;

/// <summary>
/// Writes binary messages for sockets on which much is told. A table is the list of its fields in the order of the schema:
/// texts, bytes, flags, tables and lists of tables; nothing stands for a field that is left out.
/// </summary>
public static class FlatMessage
{
    public static byte[] Write(object?[] root)
    {
        var builder = new FlatBufferBuilder(1024);
        builder.Finish(Add(builder, root));
        return builder.SizedByteArray();
    }

    private static int Add(FlatBufferBuilder builder, object?[] fields)
    {
        // What a table points to has to be there before the table is begun.
        var places = Array.ConvertAll(fields, field => field switch
        {
            string text => builder.CreateString(text).Value,
            object?[][] tables => Add(builder, tables),
            object?[] table => Add(builder, table),
            _ => 0,
        });
        builder.StartTable(fields.Length);
        for (var slot = 0; slot < fields.Length; slot++)
        {
            if (fields[slot] is byte number) builder.AddByte(slot, number, 0);
            else if (fields[slot] is bool flag) builder.AddBool(slot, flag, false);
            else builder.AddOffset(slot, places[slot], 0);
        }
        return builder.EndTable();
    }

    private static int Add(FlatBufferBuilder builder, object?[][] tables)
    {
        var places = Array.ConvertAll(tables, table => Add(builder, table));
        builder.StartVector(sizeof(int), places.Length, sizeof(int));
        foreach (var place in places.Reverse()) builder.AddOffset(place);
        return builder.EndVector().Value;
    }
}
