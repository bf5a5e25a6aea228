/*
 * Fills the offer form with the triggered packs of one type, which is passed as an int on opening.
 * Packs filters the manager's list by m_PackType, so OnOpen sets that before it calls Show. When a
 * pack of this type times out, OnLeft either refreshes the form or closes it. A purchase closes
 * the form as soon as the order was made.
 */
namespace Vantry.Game;

/// <summary>The packs of one type that are offered when something happens, such as a lack of coins.</summary>
public sealed class TriggerPackForm : OfferForm
{
    private const int c_MoneyTree = 7;
    private const float c_HeroSize = 236;
    private const float c_TreeScale = 1.2f;
    private const float c_TreeFoot = 70;

    private int m_PackType;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private protected override IEnumerable<OfferPack> Packs =>
        TriggerPackMgr
            .Instance.TriggerPackInfos.Where(pack => pack.DRTriggerPackInfo.PackType == m_PackType)
            .Select(static pack =>
            {
                var row = pack.DRTriggerPackInfo;
                return new OfferPack(row.ID, pack.Price, Texts.Get(row.KeyTitle), row.PackStyleType, () => CreateHero(row))
                {
                    Title = row.TitleIcon,
                    Gains = RewardInfoManager.GetRewardInfoByRewardGroupIdList(Tables.DTProduct[row.ID].ItemReward),
                    OldPrice = row.OriginalPrice,
                    Worth = row.Subtitles,
                    End = pack.CloseTime,
                };
            });

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // If no int was passed, the type of the first triggered pack is used. Without any pack it
        // is 0.
        m_PackType = userData as int? ?? TriggerPackMgr.Instance.TriggerPackInfos.FirstOrDefault()?.DRTriggerPackInfo.PackType ?? 0;
        // Drops the choice of an earlier opening, so that the first pack of the type is shown.
        SelectedProduct = 0;
        Show();
        Follow<TriggerPackTimeOutUpdateEventArgs>(OnLeft, e => e.TriggerPackInfo?.DRTriggerPackInfo.PackType == m_PackType);
    }

    private protected override void OnBtnPurchase(OfferPack pack)
    {
        // The money tree needs a place on the map, so the map and the free space are checked
        // before an order is made. After a refusal the form stays open. If no map is loaded, the
        // pack is refused as well.
        if (Tables.DTTriggerPack[pack.Product].PackStyleType == c_MoneyTree)
        {
            if (MapMgr.Instance.MapDef?.MapType != MapType.Mock)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/OnlyOnCloudrow"));
                return;
            }

            // Only the first reward group is checked for space.
            if (!MapMgr.Instance.HasSpaceOnMapByRewardGroupId(Tables.DTProduct[pack.Product].ItemReward[0], isShowErrorCode: true))
            {
                TipsForm.ShowMessage(Texts.Get("Tips/NoLandForPack"));
                return;
            }
        }

        PaymentManager.Instance.C_PACK_CREATE_ORDER(pack.Product);
        Close();
    }

    // If the shown pack is gone, the form closes. Otherwise a tap could buy the pack that takes its place, at another price.
    private void OnLeft()
    {
        // SelectedProduct is the shown pack here, since the base class sets it whenever it shows
        // one.
        if (Packs.Any(pack => pack.Product == SelectedProduct))
        {
            Show();
        }
        else
        {
            Close();
        }
    }

    /// <summary>
    /// The order of the cases matters: a pack with both a ClothID and a ShowItemID shows the
    /// dressed figure. Only the last case gives a plain picture, which the base class can use in a
    /// toggle.
    /// </summary>
    private static UINode CreateHero(DRTriggerPack row) =>
        row switch
        {
            { ClothID: > 0 } => new FigureView(AvatarBody.Create(AvatarBody.PartsOf(row.ClothID)), 300, 330),
            { ShowItemID: > 0 } => Ui.Box(330, 300, FullTree(row.ShowItemID).AtAnchor(0.3f, 0), PictureOf(row, 130).AtAnchor(1, 0)),
            _ => PictureOf(row, c_HeroSize),
        };

    // The money tree as it stands on the street when it is full of coins.
    private static UINode FullTree(int id)
    {
        var tree = Ui.Box(300, 300);
        // Both sprites get the same scale and anchor, so the coins fit the tree. They are added
        // second, to lie over it.
        foreach (string part in (ReadOnlySpan<string>)[$"House/{id}", $"House/{id}/coins3"])
        {
            tree.Add(new SpriteView(Sprites.Get(part), c_TreeScale).AtAnchor(0.5f, 0, 0, c_TreeFoot));
        }

        return tree.Swinging(1.5f);
    }

    private static Image PictureOf(DRTriggerPack row, float size) => Ui.Picture("PackImg/MainImg/" + row.Icon, size);
}
