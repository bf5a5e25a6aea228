using GameExpand;

namespace Vantry.Game;

/// <summary>A shelf with room for four.</summary>
public sealed class StoreItemGrideHolder : UINode
{
    public const int c_Places = 4;
    public const float c_Height = Ware.c_Height + 24;

    private readonly StoreWare[] list_trans = new StoreWare[c_Places];

    public StoreItemGrideHolder(float width) : base("Shelf")
    {
        Preferred = SizeDelta = new Vector2(width, c_Height);
        Add(GoodsShelf.Board(width));
        for (int i = 0; i < c_Places; i++)
        {
            list_trans[i] = Add(new StoreWare(width / c_Places).At(0, 1, i * width / c_Places));
        }
    }

    /// <param name="sought">What the player was sent for, or 0.</param>
    public void UpdataData(SHOP_FIELD[] models, int sought = 0)
    {
        for (int i = 0; i < c_Places; i++)
        {
            list_trans[i].ActiveSelf = i < models.Length;
            if (i < models.Length)
            {
                list_trans[i].OnInit(models[i], sought);
            }
        }
        if (sought > 0)
        {
            // The hand reaches down in front of the next shelf.
            SiblingIndex = Array.Exists(list_trans, static ware => ware.IsSought) ? int.MaxValue : 0;
        }
    }
}
