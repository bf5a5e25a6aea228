using System.Text.Json;
using Pack;

namespace Vantry.Game;

/// <summary>Land that is sold with an elf and items: the areas for sale, and the one that is shown.</summary>
public sealed class LandparcelGiftManager : MonoSingLeton<LandparcelGiftManager>
{
    private const string c_Seen = "LandparcelGiftForm";
    private static readonly JsonSerializerOptions s_JsonOptions = new() { WriteIndented = true };

    private List<LandPlayPref> prefList = [];

    /// <summary>The product that is shown.</summary>
    public int m_BuyProduct { get; private set; }
    public DRGroundPack? GroudPack { get; private set; }
    public DRProduct? Product { get; private set; }
    public COMMON_PACK_INFO? CurrentInfo { get; private set; }

    /// <summary>The index of the shown product in <see cref="UnlockGroup"/>.</summary>
    public int CurrentIndex { get; private set; }

    /// <summary>Called when a purchase has ended, with or without success.</summary>
    public Action? OnClickUnlock { get; private set; }

    public List<COMMON_PACK_GROUP> COMMON_PACK_GROUPS { get; } = [];

    /// <summary>The packs for sale, ordered by product.</summary>
    public List<COMMON_PACK_INFO> UnlockGroup { get; private set; } = [];
    public int MinId { get; private set; }
    public int MaxId { get; private set; }

    // The areas whose previous area is open and for which the elves have enough power.
    private static IEnumerable<FogArea> Areas =>
        FogMgr.Instance.FogAreaDic.Values.Where(static area =>
            area.DRFogArea is { UnlockCondition: Condition.Power } row
            && area.DefConditionParam <= UserDataManager.Instance.GetElfPower()
            && (row.PreviousId == 0 || FogMgr.Instance.IsUnlockedFogArea(row.PreviousId))
        );

    public override void Init()
    {
        Scope.Subscribe<LandPareUpdateEventArgs>(_ => OnElfPowerUpdate());
        Scope.Subscribe<LandPareHaveEventArgs>(_ => LandChange());
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                LandChange();
            }
        });
    }

    public void Initialization() => Scope.KeepUpToDate(C_COMMON_PACK, GameFunctionType.LandUnlockPack);

    /// <summary>Asks for all packs of land, and which of them the player has bought.</summary>
    public void C_COMMON_PACK() =>
        Scope.Ask(
            new C_COMMON_PACK(),
            (S_COMMON_PACK reply) =>
            {
                COMMON_PACK_GROUPS.Clear();
                COMMON_PACK_GROUPS.AddRange(reply.GroupList);
                LandChange();
            }
        );

    /// <summary>Updates the list of packs for sale.</summary>
    public void IsLockProduct() =>
        UnlockGroup = [
            .. Areas
                .SelectMany(area => Packs.Where(pack => pack.ProductId == area.DRFogArea.BuyProduct))
                .Where(static pack => pack.LimitCount - pack.BuyCount >= 1)
                .OrderBy(static pack => pack.ProductId)
                .Select(static pack => new COMMON_PACK_INFO { Product = pack }),
        ];

    public bool IsForSale(int? product) => UnlockGroup.Exists(pack => pack.Product.ProductId == product);

    public bool GetBoolPre(int fogArea) => prefList.Exists(each => each.id == fogArea);

    public static void ToLand() => GameEntry.UI.OpenUIForm(UIFormId.LandparcelGiftForm);

    /// <summary>Selects the pack that is shown first.</summary>
    /// <param name="product">If it isn't for sale, or null, another one is shown.</param>
    /// <param name="onPurchaseEnded">Called with or without success.</param>
    public void SelectProduct(int? product, Action? onPurchaseEnded)
    {
        GeteMiniProductId();
        m_BuyProduct = product ?? MinId;
        OnClickUnlock = onPurchaseEnded;
        ChangeIndex();
        ReadSelected();
    }

    /// <summary>Selects the next pack for sale, or the one before if the direction is negative.</summary>
    public void SelectNext(int direction)
    {
        if (UnlockGroup.Count > 0)
        {
            CurrentIndex += Math.Sign(direction);
            ReadSelected();
        }
    }

    public void Clear()
    {
        m_BuyProduct = 0;
        OnClickUnlock = null;
        GroudPack = null;
        CurrentInfo = null;
    }

    public void GetGroupPack() => GroudPack = GameEntry.ConfigTable.Tables.DTGroundPack.GetOrDefault(m_BuyProduct);

    public void GetProduct() => Product = GameEntry.ConfigTable.Tables.DTProduct.GetOrDefault(m_BuyProduct);

    public void GetPACK_GROUPS() =>
        CurrentInfo =
            Product == null
                ? CurrentInfo
                : COMMON_PACK_GROUPS
                    .Where(group => group.Type == (int)Product.Type)
                    .SelectMany(static group => group.PackList)
                    .LastOrDefault(pack => pack.Product.ProductId == Product.ID)
                    ?? CurrentInfo;

    /// <summary>Selects the product that is to be shown, if it is for sale.</summary>
    public void ChangeIndex()
    {
        int index = UnlockGroup.FindLastIndex(pack => pack.Product.ProductId == m_BuyProduct);
        CurrentIndex = index < 0 ? CurrentIndex : index;
    }

    public void GeteMiniProductId()
    {
        MinId = UnlockGroup[0].Product.ProductId;
        MaxId = UnlockGroup[^1].Product.ProductId;
    }

    private IEnumerable<CommonMap.PRODUCT> Packs =>
        COMMON_PACK_GROUPS.SelectMany(static group => group.PackList).Select(static pack => pack.Product);

    private void ReadSelected()
    {
        // There may be fewer areas for sale than before.
        CurrentIndex = Math.Clamp(CurrentIndex, 0, UnlockGroup.Count - 1);
        m_BuyProduct = UnlockGroup[CurrentIndex].Product.ProductId;
        CurrentInfo = null;
        GetGroupPack();
        GetProduct();
        GetPACK_GROUPS();
    }

    // The entrance is visible as long as any land is for sale.
    private void LandChange()
    {
        IsLockProduct();
        var functions = FunctionUnlockMgr.Instance;
        if (UnlockGroup.Count == 0)
        {
            functions.LockFunction(GameFunctionType.LandUnlockPack, isLockEntrance: true, forcedLock: true);
        }
        else if (!functions.IsUnlocked(GameFunctionType.LandUnlockPack))
        {
            functions.UnlockFunction(GameFunctionType.LandUnlockPack);
        }
    }

    // Each area is offered once on a device. Areas that aren't for sale yet are offered later.
    private void OnElfPowerUpdate()
    {
        if (MapMgr.Instance is { MapId: Map.Cloudrow } or { isFriendMap: true } || COMMON_PACK_GROUPS.Count == 0)
        {
            return;
        }

        LandChange();
        prefList = DataFolder.Settings.GetJson<List<LandPlayPref>>(c_Seen) ?? [];
        foreach (var area in Areas.Where(area => !GetBoolPre(area.Id) && IsForSale(area.DRFogArea.BuyProduct)))
        {
            int product = area.DRFogArea.BuyProduct!.Value;
            if (
                PackPopUps.TryAdd(
                    new UIPopupParams(UIFormId.LandparcelGiftForm, product) { IsStillNeeded = () => IsForSale(product) },
                    product
                )
            )
            {
                prefList.Add(new LandPlayPref(area.Id, b: true));
                DataFolder.Settings.Set(c_Seen, JsonSerializer.Serialize(prefList, s_JsonOptions));
            }
        }
    }

    private sealed record LandPlayPref(int id, bool b);
}
